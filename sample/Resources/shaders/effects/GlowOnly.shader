// Replaces the shaders of all objects while the glow is drawn. Objects without a glow are drawn black, so
// that they hide the glow of objects behind them.
shader GlowTool/RenderType
queue 2000
texture _MainTex white
texture _GlowTex white
color _Color 1 1 1 1
color _GlowColor 0.5 0.5 0.5 1

pass
replaces RenderType Glow
cull none
fog off
fragment
vec4 Fragment() { return vec4(GlowTex().rgb * _GlowColor.rgb, 1.0); }

pass
replaces RenderType GlowBlended
blend add
depth test
cull none
fog off
fragment
vec4 Fragment() { return vec4(GlowTex().rgb * _GlowColor.rgb * color.rgb, MainTex().a * color.a); }

pass
replaces RenderType Opaque
hides on
fog off
fragment
vec4 Fragment() { return vec4(0.0, 0.0, 0.0, 1.0); }

pass
replaces RenderType Transparent
hides on
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() { return vec4(0.0, 0.0, 0.0, MainTex().a * _Color.a * color.a); }
