// A texture that a projector casts on objects. The edges of the texture must be transparent.
shader Scene/Projected
queue 2490
tag RenderType Transparent
texture _MainTex clear
color _Color 1 1 1 1

pass
blend alpha
depth test
offset -1
fragment
vec4 Fragment() { return MainTex() * _Color; }
