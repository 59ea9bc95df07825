shader Lumivex/Hdr_All
texture _MainTex black
texture _MainTex1 black
texture _MainTex2 black
texture _MainTex3 black

pass
depth none
cull none
fragment
vec4 Fragment() { return vec4((MainTex(uv) + MainTex1(uv) + MainTex2(uv) + MainTex3(uv)).rgb, 1.0); }
