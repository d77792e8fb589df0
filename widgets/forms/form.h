#pragma once

#include <QColor>
#include <QPoint>
#include <QRect>
#include <QSize>

#include <array>
#include <cstddef>
#include <initializer_list>
#include <span>
#include <string_view>
#include <variant>

// What the screens of the editor consist of, as tables without widgets: the forms create their controls from
// them, and the pictures that lie behind the controls are drawn from the same rows.
//
// A new form is a table, such as partcommongeneral.def, and its class in the list of CMakeLists.txt. In a
// table stand, in this order:
//
//   SIZE(width, height, overAnotherPage)             the last one where the page below shows through; a dialog
//                                                    has `onPlate` there, and a section plate("TITLE"); the
//                                                    panel of a modelled effect has `ofAnEffect`
//   BACKGROUND(picture)                              one for each mode
//   SECTION(place, title, mode)                      a panel behind controls; title and mode may be missing
//   STRIPS(&Form, first place, distance, number)     copies of a smaller form, one below the other; such a
//                                                    form is `inARow`, with all captions on a line above it
//   CONTROL(name, family, place, address, parts...)  in the order in which the controls are made
//   CHILD(parent, name, family, place, ...)          one within another one, which stands before it
//
// What repeats in a table is a macro of its own, undefined at its end. Rows that several tables share stand
// in a file that these include. The families, which are the looks, stand in families.h, a new kind of control
// in kinds.def.
//
// The first two digits of a named address say whose parameter it is: FE the part's that the screen shows, FC
// the element's or drum key's, FD the quick setup's or micro tuning's; 00 there is only one. What follows a
// ";" has two more digits before them: for how many channels it serves.
namespace Forms {

struct Picture {
    const char* path = nullptr;
};

struct Font {
    const char* family;
    int pointSize;
};

// That in which a page writes its captions.
struct CaptionFont {};

// Named addresses of parameters, joined by ";". Unlike other texts they are the same in every language.
struct Address {
    const char* list;
};

// Places within a control, such as those of the names around a switch.
using Places = std::span<const QRect>;

struct Setting {
    using Value = std::variant<bool, int, double, const char*, QPoint, QSize, QRect, QColor, Picture, Font,
                               CaptionFont, Address, Places>;

    const char* property = nullptr;
    Value value;
};

enum class Kind {
#define KIND(kind, ...) kind,
#include "widgets/forms/kinds.def"
#undef KIND
};

// What a page draws behind its controls, which draw only what changes.
enum class Ground { nothing, field, track, graph, keys };

struct KindOfControl {
    Ground ground;
    const char* seenPlace; // the property with the part of the control that one sees; all of it when empty
};
inline constexpr KindOfControl kinds[] = {
#define KIND(kind, control, ground, seenPlace) {Ground::ground, seenPlace},
#include "widgets/forms/kinds.def"
#undef KIND
};

// A line through a graph, at a part of its width or height from 0 to 1, with a text at the graph's edge.
struct Mark {
    double at;
    const char* text = "";
};

struct Scale {
    std::initializer_list<Mark> across;
    std::initializer_list<Mark> up;
};

// What a table of settings adds to another one.
template <std::size_t N, std::size_t M>
constexpr std::array<Setting, N + M> joined(const Setting (&common)[N], const Setting (&more)[M]) {
    std::array<Setting, N + M> all{};
    for (std::size_t i = 0; i < N + M; ++i) all[i] = i < N ? common[i] : more[i - N];
    return all;
}

// Up to N settings, written one after the other.
template <std::size_t N>
class Settings {
public:
    constexpr void add(const Setting& setting) { m_all.at(m_count++) = setting; }
    constexpr std::span<const Setting> all() const { return {m_all.data(), m_count}; }

private:
    std::array<Setting, N> m_all{};
    std::size_t m_count = 0;
};

// The look that many controls share: what its kind has in common, then what is its own.
struct Family {
    template <class... Own>
    constexpr Family(Kind kind, std::span<const Setting> common, const Own&... settings)
        : kind(kind), common(common) {
        (own.add(settings), ...);
    }

    // The same, with what its graph is measured by.
    constexpr Family with(const Scale& measure) const {
        Family family = *this;
        family.scale = &measure;
        return family;
    }

    Kind kind;
    std::span<const Setting> common;
    Settings<9> own;
    const Scale* scale = nullptr;
};

struct Caption {
    enum class Side { above, before, around, upTo };

    const char* text = "";
    Side side = Side::above;
    int shift = 0;  // above the control to the right, before it how far to the left it starts
    QPoint place{}; // in the page: the middle or the end of the text, and its top
};

// A screen has one background picture for each of its modes. What only some of them show names those; the
// bits stand in the order of the form's backgrounds.
struct ShownIn {
    unsigned backgrounds = ~0u;
};

// A panel behind controls. Without a height it is only a title.
struct Section {
    enum class Look { panel, plate, tab, chosenTab, list, field };

    QRect place;
    const char* title = "";
    ShownIn shown{};
    Look look = Look::panel;
};

// What a dialog lies on, with room for a close button before the title.
constexpr Section plate(const char* title, ShownIn shown = {}) {
    return {{67, 50, 880, 555}, title, shown, Section::Look::plate};
}

// The name that other code finds a control by, where it is not that of its row.
struct Named {
    const char* name;
};

struct Control {
    constexpr Control() = default;

    // The parts are, in any order, a caption, where the control is shown, another name, and settings of its
    // own.
    template <class... Parts>
    constexpr Control(const char* name, const char* parent, const Family& family, QRect place,
                      const char* address, const Parts&... parts)
        : name(name), objectName(name), parent(parent), family(&family), place(place), address{address} {
        (add(parts), ...);
    }

    const char* name = nullptr;
    const char* objectName = nullptr;
    const char* parent = nullptr; // a control before this one; null: the form itself
    const Family* family = nullptr;
    QRect place; // within the parent
    Address address{""};
    Caption caption;
    ShownIn shown;
    Settings<8> own;

private:
    constexpr void add(const Caption& part) { caption = part; }
    constexpr void add(ShownIn part) { shown = part; }
    constexpr void add(Named part) { objectName = part.name; }
    constexpr void add(const Setting& part) { own.add(part); }
};

struct Form;

// Copies of a smaller form that a panel makes below each other.
struct Strips {
    const Form* form = nullptr;
    QPoint first;
    int distance = 0;
    int number = 1;
    ShownIn shown{};
};

// What the page of a form draws where it has no section.
enum class Surface { ground, nothing, dark, row, effect };
inline constexpr Surface overAnotherPage = Surface::nothing, onPlate = Surface::dark, inARow = Surface::row,
                         ofAnEffect = Surface::effect;

struct Form {
    constexpr const Control* control(std::string_view called) const {
        for (const Control& control : controls) {
            if (control.name == called) return &control;
        }
        return nullptr;
    }

    const char* name;
    QSize size;
    Surface surface;
    std::span<const Picture> backgrounds;
    std::span<const Section> sections;
    std::span<const Strips> strips;
    std::span<const Control> controls;
};

// Tables have an empty row at their end, as an array can't be empty.
template <class Row, std::size_t N>
constexpr std::span<const Row> allBut1(const Row (&rows)[N]) {
    return {rows, N - 1};
}

} // namespace Forms
