// Goes behind each inclusion of a form's table.
#undef SIZE
#undef BACKGROUND
#undef SECTION
#undef STRIPS
#undef CONTROL
#undef CHILD
#undef DIAL
#undef SMALL_DIAL
#undef KNOB
#undef CAPTIONED_KNOB
#undef WAH_FILTER
#undef PITCH_POINTS
#undef FILTER_POINTS
#undef AMPLITUDE_POINTS
