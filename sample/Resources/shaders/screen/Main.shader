// Bloom, glow, colours, vignette, motion blur and hot air for the main camera's picture. The program selects
// the passes by their numbers, so their order must not change.
shader Custom/QJ/Camera/NewBloom
// While there is no hot air in view, the program leaves out pass 8, which would change nothing.
tag EmptyMask Unchanged
texture _MainTex black
texture _Bloom black
texture _Bloom2 black
texture _Vignette white
texture _MotionBlurTex black
texture _DistortionNoiseTex grey
texture _DistortionMaskTex clear
float _BlurSize
float _Contrast
float _ContrastAvgColor
float _Saturation
float _ContrastBloom
float _ContrastAvgColorBloom
float _BloomTransparency
float _GlowAdd
float _VignetteAlpha
float _MotionBlurScreenPosX
float _MotionBlurScreenPosY
float _MotionBlurPower
float _MotionBlurRange
float _MotionBlurLum
float _MotionBlurResidueTime
float _OpenMotionBlur
float _DistortionHeatTime
float _DistortionHeatForce

common
// A factor is 0 if nothing has set it. It then counts as 1, which changes nothing.
float Factor(float value) { return value == 0.0 ? 1.0 : value; }

vec3 Contrast(vec3 c, float average, float factor) { return max(mix(vec3(average), c, Factor(factor)), 0.0); }

vec3 Graded(vec3 c) {
  c = Contrast(c, _ContrastAvgColor, _Contrast);
  return max(mix(vec3(Grey(c)), c, Factor(_Saturation)), 0.0);
}

vec3 BrightParts() {
  return Contrast(Bloom(uv).rgb, _ContrastAvgColorBloom, _ContrastBloom) * _BloomTransparency;
}

vec4 Vignetted(vec3 c) { return vec4(mix(c, c * Vignette(uv).rgb, _VignetteAlpha), 1.0); }

// 0: copies the picture to a smaller target
pass
depth none
cull none
fragment
#include "Smooth.glsl"
vec4 Fragment() { return Smooth(_MainTex_texel.xy); }

// 1: not used
pass
depth none
cull none
fragment
vec4 Fragment() { return MainTex(uv); }

// 2 and 3: blur the picture vertically and horizontally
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

// 4: adjusts the colours and adds the bloom
pass
depth none
cull none
fragment
vec4 Fragment() { return Vignetted(Graded(MainTex(uv).rgb) + BrightParts()); }

// 5: adds the glow
pass
depth none
cull none
fragment
vec4 Fragment() { return Vignetted(MainTex(uv).rgb + Bloom2(uv).rgb * _GlowAdd); }

// 6: does the same as 4 and 5 together
pass
depth none
cull none
fragment
vec4 Fragment() {
  return Vignetted(Graded(MainTex(uv).rgb) + BrightParts() + Bloom2(uv).rgb * _GlowAdd);
}

// 7: blurs the picture towards a point of the screen, as if the camera moved fast
pass
depth none
cull none
fragment
vec4 Fragment() {
  vec2 to = vec2(_MotionBlurScreenPosX, _MotionBlurScreenPosY) - uv;
  float away = length(to);
  float length = _MotionBlurPower * clamp(away * _MotionBlurRange, 0.0, 1.0) * _MotionBlurResidueTime;
  vec3 sum = vec3(0.0);
  for (int i = 0; i < 6; ++i) sum += MotionBlurTex(uv + to * (length * float(i) / 5.0)).rgb;
  vec3 blurred = sum / 6.0 * (1.0 + _MotionBlurLum * _MotionBlurResidueTime);
  return vec4(mix(MainTex(uv).rgb, blurred, clamp(length * 20.0, 0.0, 1.0)), 1.0);
}

// 8: distorts the picture behind hot air
pass
depth none
cull none
fragment
vec4 Fragment() {
  float strength = DistortionMaskTex(uv).r * _DistortionHeatForce;
  vec2 noise = DistortionNoiseTex(uv + vec2(time * _DistortionHeatTime)).rg * 2.0 - 1.0;
  return MainTex(uv + noise * strength);
}
