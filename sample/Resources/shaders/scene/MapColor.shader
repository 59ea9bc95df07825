// Objects on the minimap, in one colour and without fog.
shader Map/Color
color _Color 1 1 1 1

pass
depth write
cull none
fog off
fragment
vec4 Fragment() { return _Color; }
