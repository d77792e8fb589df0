// Goes behind each inclusion of a form's table.
#undef SIZE
#undef BACKGROUND
#undef SECTION
#undef STRIPS
#undef CONTROL
#undef CHILD
