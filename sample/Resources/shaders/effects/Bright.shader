// Effects that brighten what is behind them, such as fire and sparks.
shader Particles/Bright
queue 3000
tag RenderType Transparent
texture _MainTex white
color _Color 1 1 1 1

pass
blend add
depth test
cull none
fragment
vec4 Fragment() { return MainTex() * _Color * color; }
