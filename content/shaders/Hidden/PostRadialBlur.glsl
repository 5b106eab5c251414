// Gives an impression of speed: streaks that run outwards from the centre of the view, and a darker edge (vignette).
#include "Common.glsl"
uniform sampler2D _MainTex;
uniform sampler2D _NoiseTex;
uniform vec4 _NoiseParams;       // bias, scale
uniform vec4 _Params;            // start and end of the blur, length of the streaks, time
uniform vec4 _VignetteSettings;  // 1 if enabled, factors for x and y
uniform vec4 _VignetteColor;
uniform vec4 _VignetteParams;    // strength, start, end, 1 / range
VARYING vec2 uv;
#ifdef VERTEX
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#endif

#ifdef FRAGMENT
float BlurShare(vec2 fromMiddle) {
    float range = max(_Params.y - _Params.x, 1e-4);
    return smoothstep(0.0, 1.0, (length(fromMiddle) - _Params.x) / range);
}
float VignetteShare(vec2 fromMiddle) {
    if (_VignetteSettings.x == 0) return 0;
    float share = clamp((length(fromMiddle * _VignetteSettings.yz) - _VignetteParams.y) * _VignetteParams.w, 0, 1);
    return share * share * _VignetteParams.x * _VignetteColor.a;
}
#endif

#pragma pass Blur
#pragma depth always off
#pragma cull off
#pragma fragment
out vec4 result;
void main() {
    vec2 way = uv * 2 - 1;
    float share = BlurShare(way);
    result = vec4(0);
    if (share <= 0) return;
    // The noise consists of rays that move outwards.
    vec2 place = vec2(atan(way.y, way.x) * 1.2732395, length(way) * 0.15 - _Params.w);
    float grain = clamp(texture(_NoiseTex, place).r * _NoiseParams.y + _NoiseParams.x, 0, 1);
    vec2 stride = way * (0.5 * 0.01 / 6 * _Params.z * share * grain);
    vec3 sum = vec3(0);
    for (int i = 0; i < 6; ++i) sum += texture(_MainTex, uv - stride * (float(i) + 0.5)).rgb;
    result = vec4(sum / 6, 1);
}

#pragma pass Composite
#pragma depth always off
#pragma cull off
#pragma blend One OneMinusSourceAlpha
#pragma mask rgb
#pragma fragment
out vec4 result;
void main() {
    vec2 way = uv * 2 - 1;
    // The blurred picture fades in over the first quarter of the range.
    float blurred = min(BlurShare(way) * 4, 1), rim = VignetteShare(way);
    if (blurred + rim <= 0) discard;
    vec3 color = texture(_MainTex, uv).rgb * blurred;
    result = vec4(mix(color, ToLinear(_VignetteColor.rgb), rim), 1 - (1 - blurred) * (1 - rim));
}

// Shows in red where the picture is blurred.
#pragma pass Debug
#pragma depth always off
#pragma cull off
#pragma blend One OneMinusSourceAlpha
#pragma mask rgb
#pragma fragment
out vec4 result;
void main() { result = vec4(BlurShare(uv * 2 - 1), 0, 0, 0.5); }

#pragma pass Vignette
#pragma depth always off
#pragma cull off
#pragma blend One OneMinusSourceAlpha
#pragma mask rgb
#pragma fragment
out vec4 result;
void main() {
    float rim = VignetteShare(uv * 2 - 1);
    if (rim <= 0) discard;
    result = vec4(ToLinear(_VignetteColor.rgb) * rim, rim);
}
