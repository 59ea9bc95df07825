// Adds the glow `_MainTex1` to the picture.
shader Lumivex/Hdr_Combai
texture _MainTex black
texture _MainTex1 black

pass
depth none
cull none
fragment
vec4 Fragment() { return vec4(MainTex(uv).rgb + MainTex1(uv).rgb, 1.0); }
