// Like Bright.shader, but with a glow around the effect.
shader Particles/Glow
queue 3000
tag RenderType GlowBlended
texture _MainTex white
color _Color 1 1 1 1
texture _GlowTex white
color _GlowColor 0.5 0.5 0.5 1

pass
blend add
depth test
cull none
fragment
vec4 Fragment() { return MainTex() * _Color * color; }
