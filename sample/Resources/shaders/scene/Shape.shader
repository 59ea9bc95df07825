// Like Color.shader, but with a texture on the shape.
shader Unlit/Shape
queue 2950
tag RenderType Transparent
texture _MainTex white
color _Color 1 1 1 1

pass
blend alpha
depth test
cull none
offset -2
fragment
vec4 Fragment() { return MainTex() * _Color * color; }
