// Returns the weighted average of five samples on a line through `uv`. Each is `apart` from the next.
vec4 BlurAlong(vec2 apart) {
  return MainTex(uv) * 0.4 + (MainTex(uv + apart) + MainTex(uv - apart)) * 0.2 +
         (MainTex(uv + apart * 2.0) + MainTex(uv - apart * 2.0)) * 0.1;
}
