shader Lumivex/Hdr_3
texture _MainTex black
vector _scaler

pass
depth none
cull none
fragment
#include "Blur.glsl"
vec4 Fragment() { return BlurAlong(_scaler.xy * _MainTex_texel.xy * 2.0); }
