#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Names and categories of the Calvenne generation.
namespace ContSrv {

struct Category {
    std::uint8_t main;
    std::uint8_t sub;

    friend constexpr bool operator==(Category, Category) = default;
};
inline constexpr Category NoCategory{17, 0};

Category olderVoiceCategory(std::uint8_t main, std::uint8_t sub);
Category olderPerformanceCategory(std::uint8_t main);

// A name out of a field that is filled up with blanks or zeros. Characters that mean something in names of
// contents become underscores.
std::string trimmedName(std::string_view field);
// With the category in front, as the catalogue has it: "272:Init Voice".
std::string nameWithCategory(Category category, std::string_view name);

} // namespace ContSrv
