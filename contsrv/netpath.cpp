#include "contsrv/netpath.h"

namespace ContSrv {

namespace {

constexpr std::string_view Prefix = "__smb";

} // namespace

int Netpath::generate(std::string_view first, std::string_view second, std::string_view third,
                      std::string_view fourth, std::string& out) {
    for (char separator = 'A'; separator <= 'Z'; ++separator) {
        std::string name(Prefix);
        bool isFree = true;
        for (const auto field : {first, second, third, fourth}) {
            isFree = isFree && field.find(separator) == field.npos;
            (name += separator) += field;
        }
        if (!isFree) continue;
        out += name;
        return 0;
    }
    return -1;
}

int Netpath::parse(std::string_view path, std::string& first, std::string& second, std::string& third,
                   std::string& fourth) {
    const auto start = path.find(Prefix);
    if (start == path.npos) return -1;
    path.remove_prefix(start + Prefix.size());
    if (path.empty()) return -1;
    const char separator = path.front();
    path.remove_prefix(1);
    for (auto* field : {&first, &second, &third}) {
        const auto length = path.find(separator);
        if (length == path.npos) return -1;
        *field = path.substr(0, length);
        path.remove_prefix(length + 1);
    }
    fourth = path;
    return 0;
}

int Netpath::to_dispstr(std::string_view path, std::string& out) {
    if (path.empty()) return -1;
    const auto start = path.find(Prefix);
    if (start == path.npos) {
        out = path;
        return -1;
    }
    std::string user, password, host, share;
    if (parse(path, user, password, host, share) == 0)
        ((out += path.substr(0, start)) += host + "_") += share;
    else
        out = path;
    return 0;
}

} // namespace ContSrv
