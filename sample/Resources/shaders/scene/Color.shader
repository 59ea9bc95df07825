// Shapes on the ground that show where a skill will hit.
shader Unlit/Color
queue 2950
tag RenderType Transparent
color _Color 1 1 1 1

pass
blend alpha
depth test
cull none
offset -2
fragment
vec4 Fragment() { return _Color * color; }
