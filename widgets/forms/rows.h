// Goes before each inclusion of a form's table: rows that the place doesn't ask for say nothing there.
#ifndef SIZE
#define SIZE(...)
#endif
#ifndef BACKGROUND
#define BACKGROUND(...)
#endif
#ifndef SECTION
#define SECTION(...)
#endif
#ifndef STRIPS
#define STRIPS(...)
#endif
#ifndef CONTROL
#define CONTROL(...)
#endif
#ifndef CHILD
#define CHILD(parent, ...) CONTROL(__VA_ARGS__)
#endif

// A dial with its text beside it. `row` is CONTROL, or a macro for the rows in a frame; what else stands in
// the row belongs to the text.
// clang-format off
#define DIAL(row, dial, text, family, x, y, address, title, ...)                                             \
    row(dial, family, {x, y, 31, 31}, address, above(title))                                                 \
    row(text, number, {x + 28, y + 1, 29, 10}, address __VA_OPT__(,) __VA_ARGS__)
#define SMALL_DIAL(row, dial, text, family, x, y, address, title, ...)                                       \
    row(dial, family, {x, y, 23, 23}, address, above(title))                                                 \
    row(text, number, {x + 21, y, 34, 10}, address __VA_OPT__(,) __VA_ARGS__)
// clang-format on
