// Returns the average of four samples around `uv`, for a copy to a smaller target.
vec4 Smooth(vec2 apart) {
  return (MainTex(uv + apart) + MainTex(uv - apart) + MainTex(uv + vec2(apart.x, -apart.y)) +
          MainTex(uv + vec2(-apart.x, apart.y))) * 0.25;
}
