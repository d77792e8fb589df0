/*
 * Translates the categories of older instruments through fixed tables and puts names into a form
 * in which a category number can stand before them, parted by a colon.
 */
#include "appcs/oldernames.h"

#include <algorithm>
#include <iterator>

namespace ContSrv {

namespace {

constexpr Category none = NoCategory;

// clang-format off
constexpr Category voiceCategories[][4] = { // from the main category 1 on
    {{0, 5},  {0, 0},  {0, 3},  {0, 2}},
    {{1, 5},  {1, 0},  {1, 2},  {1, 3}},
    {{2, 5},  {2, 0},  {2, 2},  {2, 3}},
    {{3, 5},  {3, 0},  {3, 2},  {15, 1}},
    {{4, 4},  {4, 0},  {4, 1},  {4, 2}},
    {{5, 5},  {5, 0},  {5, 1},  {5, 3}},
    {{6, 5},  {6, 0},  {6, 1},  {6, 3}},
    {{7, 5},  {7, 0},  {7, 1},  {7, 3}},
    {{8, 5},  {8, 1},  {8, 0},  none},
    {{9, 5},  {9, 2},  {9, 1},  {9, 3}},
    {{10, 5}, {10, 1}, {10, 0}, none},
    {{11, 5}, {11, 0}, {11, 1}, {11, 3}},
    {{12, 4}, {12, 0}, {12, 1}, none},
    {{13, 5}, {13, 0}, {13, 2}, none},
    {{14, 5}, {14, 0}, {14, 3}, none},
    {none,    none,    {14, 4}, none},
};
constexpr Category performanceCategories[] = {
    {7, 0}, {5, 0}, {5, 11}, {5, 1}, {5, 7},  {5, 8}, {5, 4},  {5, 6}, {5, 5},
    {5, 2}, {5, 10}, {5, 2}, {5, 9}, {5, 11}, {5, 3}, {5, 11}, {7, 0},
};
// clang-format on

} // namespace

Category olderVoiceCategory(std::uint8_t main, std::uint8_t sub) {
    // Main categories count from 1, so 0 is unknown too; the check keeps main - 1 from going below
    // the table.
    const bool isKnown = main >= 1 && main <= std::size(voiceCategories) && sub < 4;
    return isKnown ? voiceCategories[main - 1][sub] : NoCategory;
}

Category olderPerformanceCategory(std::uint8_t main) {
    // Unlike for voices, an unknown number gets entry 0, which is {7, 0}.
    return performanceCategories[main < std::size(performanceCategories) ? main : 0];
}

std::string trimmedName(std::string_view field) {
    // If there are only blanks and zeros, npos + 1 wraps to 0 and the name is empty.
    field = field.substr(0, field.find_last_not_of(std::string_view(" \0", 2)) + 1);
    std::string name(field.substr(0, field.find('\0')));
    // The colon must go because nameWithCategory uses it as separator: "A/B:C" becomes "A_B_C".
    std::ranges::replace_if(
        name, [](char character) { return character == '/' || character == ':'; }, '_');
    return name;
}

std::string nameWithCategory(Category category, std::string_view name) {
    // {5, 11} gives 5 * 16 + 11 = 91, so "Pad" becomes "91:Pad".
    return std::to_string(category.main * 16 + category.sub).append(":").append(name);
}

} // namespace ContSrv
