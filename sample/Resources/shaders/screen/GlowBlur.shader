// Two ways to blur the glow: passes 0 and 1 give the better result, passes 2 and 3 are faster. Pass 1 draws
// half transparent over the result of pass 0, so that the target holds the average of both.
shader GlowTool/Blur
// While nothing glows, the program leaves out the blur, which would draw black.
tag EmptyMask Unchanged
texture _MainTex black
float _Offset
float _BlurSize

pass
depth none
cull none
fragment
#include "Blur.glsl"
vec4 Fragment() { return BlurAlong(vec2(_Offset * _MainTex_texel.x, 0.0)); }

pass
blend alpha
depth none
cull none
fragment
#include "Blur.glsl"
vec4 Fragment() { return vec4(BlurAlong(vec2(0.0, _Offset * _MainTex_texel.y)).rgb, 0.5); }

pass
depth none
cull none
fragment
#include "Blur.glsl"
vec4 Fragment() { return BlurAlong(vec2(0.0, _MainTex_texel.y * _BlurSize)); }

pass
depth none
cull none
fragment
#include "Blur.glsl"
vec4 Fragment() { return BlurAlong(vec2(_MainTex_texel.x * _BlurSize, 0.0)); }
