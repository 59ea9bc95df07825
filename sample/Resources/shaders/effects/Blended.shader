// Effects that cover what is behind them, such as smoke, splinters and trails.
shader Particles/Blended
queue 3000
tag RenderType Transparent
texture _MainTex white
color _Color 1 1 1 1

pass
blend alpha
depth test
cull none
fragment
vec4 Fragment() { return MainTex() * _Color * color; }
