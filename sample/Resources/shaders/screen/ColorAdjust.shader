shader Screen/ColorAdjust
texture _MainTex black
vector _Factors 1 1 1 1

pass
depth none
cull none
fragment
vec4 Fragment() { return MainTex(uv) * _Factors; }
