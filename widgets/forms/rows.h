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
