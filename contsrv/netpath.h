#pragma once

#include "contsrv/export.h"

#include <string>
#include <string_view>

namespace ContSrv {

// Packs four texts, such as user, password, host and share, into the name of one directory: "__smb", then
// each text behind a separator, a letter from A to Z that is in none of them. 0 is a success, -1 a failure.
class SONORAK_TARNCONTSRV_EXPORT Netpath {
public:
    // Appends the name.
    static int generate(std::string_view first, std::string_view second, std::string_view third,
                        std::string_view fourth, std::string& out);
    // The name may stand behind other directories. What was found before a failure is kept.
    static int parse(std::string_view path, std::string& first, std::string& second, std::string& third,
                     std::string& fourth);
    // The path with "host_share" for such a name.
    static int to_dispstr(std::string_view path, std::string& out);
    static int is_netpath(std::string_view path) { return path.find("__smb") != path.npos; }
};

} // namespace ContSrv
