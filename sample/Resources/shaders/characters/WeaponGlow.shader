shader GlowShader/WeaponWithFlow
queue 2000
tag RenderType Glow
keyword _GRAY
texture _MainTex white
color _Color 1 1 1 1
color _Eom 1 1 1 1
float _Brightness 1
global float _BrightForColorMask 1
float _Power 0.5        // brightness of the band of light that moves over the weapon
float _Power2 12        // the higher, the narrower the band
float _Speed 0.5        // how often the band crosses the weapon in a second
color _Color3 1 1 1 1   // colour in the middle of the band
color _Color4 1 1 1 1   // colour at the edges of the band
texture _GlowTex white
color _GlowColor 0.5 0.5 0.5 1

pass
fragment
#include "Lit.glsl"
#include "Flow.glsl"
vec4 Fragment() { return WithFlow(Lit()); }
