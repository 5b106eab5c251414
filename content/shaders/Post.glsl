// Turns the light that a camera has rendered into the picture on the screen.
#pragma keywords _CURVE _BLOOM
#include "Common.glsl"
uniform sampler2D _MainTex;
uniform sampler2D _Bloom;
VARYING vec2 uv;
#ifdef VERTEX
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#endif

// Scales the picture down to a quarter, and keeps only what is brighter than white.
#pragma pass Bright
#pragma depth always off
#pragma cull off
#pragma fragment
out vec4 result;
void main() {
    vec2 pixel = 1 / vec2(textureSize(_MainTex, 0));
    vec3 sum = vec3(0);
    for (int i = 0; i < 4; ++i) {
        vec3 light = texture(_MainTex, uv + pixel * (vec2(i & 1, i >> 1) * 2 - 1)).rgb;
        sum += min(light, vec3(8));
    }
    sum *= 0.25;
    float strongest = max(sum.r, max(sum.g, sum.b));
    result = vec4(sum * (max(strongest - 1.0, 0) / max(strongest, 1e-4)), 1);
}

#pragma pass Down
#pragma depth always off
#pragma cull off
#pragma fragment
out vec4 result;
void main() {
    vec2 pixel = 1 / vec2(textureSize(_MainTex, 0));
    result = 0.25 * (texture(_MainTex, uv + pixel * vec2(-1, -1)) + texture(_MainTex, uv + pixel * vec2(1, -1)) +
                     texture(_MainTex, uv + pixel * vec2(-1, 1)) + texture(_MainTex, uv + pixel * vec2(1, 1)));
}

// Adds a coarse picture to the next finer one, once as it is and once with a wider blur.
#pragma pass Up
#pragma depth always off
#pragma cull off
#pragma blend One One
#pragma fragment
out vec4 result;
void main() {
    vec2 pixel = 1 / vec2(textureSize(_MainTex, 0));
    vec4 near = vec4(0), wide = vec4(0);
    for (int i = 0; i < 4; ++i) {
        vec2 side = vec2(i & 1, i >> 1) * 2 - 1;
        near += texture(_MainTex, uv + pixel * side * 0.75);
        wide += texture(_MainTex, uv + pixel * side * vec2(2.5, 0.7)) + texture(_MainTex, uv + pixel * side * vec2(0.7, 2.5));
    }
    result = near * 0.25 + wide * 0.125;
}

#pragma pass Tone
#pragma depth always off
#pragma cull off
#pragma blend One _DstBlend
#pragma fragment
out vec4 result;
#ifdef _CURVE
// Returns the sRGB colour for linear light. Colours up to middle grey hardly change, and brighter ones approach white.
// Faster than ToScreen, which needs pow().
vec3 Shown(vec3 x) {
    x = max(x, vec3(0));
    vec3 root = sqrt(x);
    return clamp((4.55888 * x + 0.00567 * root - 0.00925) / (4.62913 * x - 0.48029 * root + 1), 0, 1);
}
#else
vec3 Shown(vec3 x) { return ToScreen(x); }
#endif
void main() {
    vec4 seen = texture(_MainTex, uv);
#ifdef _BLOOM
    seen.rgb += texture(_Bloom, uv).rgb * 0.6;
#endif
    // A little noise hides the steps between similar colours of the sky.
    result = vec4(Shown(seen.rgb) + (Random(gl_FragCoord.xy) - 0.5) / 255, seen.a);
}

// Smooths jagged edges.
#pragma pass Smooth
#pragma depth always off
#pragma cull off
#pragma blend One _DstBlend
#pragma fragment
out vec4 result;
float Brightness(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }
void main() {
    vec2 pixel = 1 / vec2(textureSize(_MainTex, 0));
    vec4 middle = texture(_MainTex, uv);
    float m = Brightness(middle.rgb);
    float nw = Brightness(texture(_MainTex, uv + vec2(-1, 1) * pixel).rgb);
    float ne = Brightness(texture(_MainTex, uv + vec2(1, 1) * pixel).rgb);
    float sw = Brightness(texture(_MainTex, uv + vec2(-1, -1) * pixel).rgb);
    float se = Brightness(texture(_MainTex, uv + vec2(1, -1) * pixel).rgb);
    float low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
    result = middle;
    if (high - low < max(0.05, high * 0.12)) return;
    vec2 along = vec2((sw + se) - (nw + ne), (ne + se) - (nw + sw));
    along.x = (sw + se) - (nw + ne);
    along.y = (nw + sw) - (ne + se);
    float least = max((nw + ne + sw + se) * 0.03125, 0.0078125);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + least), -8, 8) * pixel;
    vec4 near = 0.5 * (texture(_MainTex, uv + along * (1.0 / 3 - 0.5)) + texture(_MainTex, uv + along * (2.0 / 3 - 0.5)));
    vec4 far = near * 0.5 + 0.25 * (texture(_MainTex, uv - along * 0.5) + texture(_MainTex, uv + along * 0.5));
    float b = Brightness(far.rgb);
    result = b < low || b > high ? near : far;
}
