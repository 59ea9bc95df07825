// Things on the small map: plain colours that no distance fades.
shader Map/Color
color _Color 1 1 1 1

pass
depth write
cull none
fog off
fragment
vec4 Fragment() { return _Color; }
