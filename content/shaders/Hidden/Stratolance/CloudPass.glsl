// Draws the clouds. The opacity of the result is the share of light that passes through them from behind.
#pragma keywords _QUALITY_LOW _QUALITY_MEDIUM _QUALITY_HIGH
#include "Common.glsl"
#include "Clouds.glsl"
uniform sampler3D _CloudSDF;  // distance to the surface, and amount of cloud towards the sun, in metres
uniform sampler3D _Noise3D;
uniform sampler2D _NoiseTexture;
uniform vec4 _BoundsCenter;
uniform vec4 _BoundsExtent;
uniform vec4 _InvBoundSize;
uniform vec4 _RaymarchParams;  // length of a step, density, density for sunlight
uniform vec4 _NoiseParams;     // depth of the billows, increase of density per metre, strength, tiling
uniform vec4 _NoiseOffset;
uniform vec4 _LightingParams;  // unused, unused, strength of scattered light, strength of sunlight
// Eccentricity and strength of scattering, strength and width of the glow around the sun.
uniform vec4 _ScatteringParams;
uniform vec4 _AmbientColor;
uniform sampler2D _CameraDepthTexture;

#ifdef _QUALITY_HIGH
const int MaxSteps = 128;
#elif defined(_QUALITY_MEDIUM)
const int MaxSteps = 96;
#else
const int MaxSteps = 56;
#endif

// Returns how much light is scattered by an angle, relative to the average of all angles.
float Turned(float cosine, float eccentricity) {
    float e = eccentricity * eccentricity;
    return (1 - e) / pow(1 + e - 2 * eccentricity * cosine, 1.5);
}

// How far billows rise above the surface, in metres.
#ifdef _QUALITY_LOW
const float Bulge = 0;
#else
const float Bulge = 50;
#endif

// Returns the coordinates in _Noise3D for a point in the world. They drift with the wind.
vec3 NoisePlace(vec3 world) { return world * (_NoiseParams.w / (2 * _BoundsExtent.w)) - _NoiseOffset.xyz; }

// Returns how deep a point lies in a crease between billows, from 0 to 1.
float Crease(vec3 world) { return 1 - textureLod(_Noise3D, NoisePlace(world), 0).r; }
float LightInCrease(float crease) { return 1.25 - 1.15 * crease; }

// Returns the distance to the surface with its billows, and the result of Crease.
vec2 Carve(vec3 world, float surface) {
#ifdef _QUALITY_LOW
    return vec2(surface, 0);
#else
    float crease = Crease(world);
    float reach = exp(-abs(surface) / (_NoiseParams.x * _InvBoundSize.w));
    return vec2(surface + _NoiseParams.z * (crease - 0.4) * reach, crease);
#endif
}

// Returns the length of a step at a distance from the camera. Steps are short near the camera, because it can be inside
// a cloud.
float Step(float t) { return min(_RaymarchParams.x + t * 0.012, 20 + t * 0.03); }

#pragma pass Forward
#pragma depth always off
#pragma cull off
#pragma vertex
VARYING vec2 uv;
void main() {
    uv = CloudTileUv(gl_InstanceID, gl_VertexID);
    gl_Position = vec4(uv * 2 - 1, 0, 1);
}
#pragma fragment
VARYING vec2 uv;
out vec4 result;
void main() {
    float stored = textureLod(_CameraDepthTexture, uv, 0).r;
    // Near objects are cut out of the clouds later, at full resolution. Here, the ray ends at what is beside them.
    if (LinearDepth(stored) < CloudNear) {
        vec2 texel = 1.5 / _TextureParams.xy;
        stored = max(max(textureLod(_CameraDepthTexture, uv + texel, 0).r, textureLod(_CameraDepthTexture, uv - texel, 0).r),
                     max(textureLod(_CameraDepthTexture, uv + texel * vec2(1, -1), 0).r,
                         textureLod(_CameraDepthTexture, uv - texel * vec2(1, -1), 0).r));
    }
    vec3 eye = _CameraPosition.xyz, toEnd = WorldFromDepth(uv, stored) - eye;
    float end = length(toEnd);
    vec3 ray = toEnd / end;

    // The part of the ray that is inside the clouds' box.
    vec3 inverse = 1 / (abs(ray) + 1e-6) * mix(vec3(-1), vec3(1), greaterThanEqual(ray, vec3(0)));
    vec3 middle = (_BoundsCenter.xyz - eye) * inverse, half_ = _BoundsExtent.xyz * abs(inverse);
    vec3 first = middle - half_, last = middle + half_;
    float t = max(max(first.x, first.y), max(first.z, 0));
    end = min(end, min(last.x, min(last.y, last.z)));

    float cosine = dot(ray, _SunDirection.xyz);
    float phase = max(Turned(cosine, _ScatteringParams.x) * _ScatteringParams.y,
                      Turned(cosine, 0.99 - _ScatteringParams.w) * _ScatteringParams.z);
    vec3 sun = _SunColor.rgb * _LightingParams.w;
    vec3 around = ToLinear(_AmbientColor.rgb) * (_AmbientSky.rgb + _AmbientEquator.rgb);

    float jitter = texture(_NoiseTexture, gl_FragCoord.xy * _TextureParams.zw).r, through = 1;
    float far = 0, farSquared = 0;
    vec3 light = vec3(0);
    t += jitter * min(_RaymarchParams.x, 20 + t * 0.03);
    int steps = 0;
    while (t < end && steps < MaxSteps) {
        // Skip clear air with a few fast steps. This is a separate loop, because neighbouring pixels wait for each
        // other.
        for (; t < end && steps < MaxSteps; ++steps) {
            float clear = textureLod(_CloudSDF, (eye + ray * t - _BoundsCenter.xyz) * _InvBoundSize.xyz + 0.5, 0).r - Bulge;
            if (clear <= 0) break;
            t += max(clear, Step(t));
        }
        t += jitter * (5 + t * 0.004);
        for (; t < end && steps < MaxSteps; ++steps) {
            vec3 world = eye + ray * t, place = (world - _BoundsCenter.xyz) * _InvBoundSize.xyz + 0.5;
            vec2 cloud = textureLod(_CloudSDF, place, 0).rg;
            if (cloud.x > Bulge) break;
            vec2 carved = Carve(world, cloud.x);
            float step_ = min(Step(t), 14 + t * 0.012 + abs(carved.x) * 0.7);
            float density = _RaymarchParams.y * clamp(-carved.x * _NoiseParams.y, 0, 1);
            // Light that was scattered many times reaches deeper, and comes from all directions.
            float deep = exp(cloud.y * _RaymarchParams.z * _RaymarchParams.y * -0.2), deep2 = deep * deep;
            vec3 here = sun * (deep2 * deep2 * deep * phase * 1.6 + 0.36 * deep2 * _LightingParams.z) +
                        around * (0.5 + 0.7 * place.y);
            float kept = exp(-density * step_), share = through * (1 - kept);
#ifdef _QUALITY_LOW
            light += here * share;
#else
            light += here * (share * LightInCrease(carved.y));
#endif
            far += share * t;
            farSquared += share * t * t;
            through *= kept;
            t += step_;
            // Assume that the rest looks like what came before it.
            if (through < 0.06) {
                light /= 1 - through;
                far /= 1 - through;
                farSquared /= 1 - through;
                through = 0;
                t = end;
            }
        }
    }
    float covered = 1 - through;
#ifdef _QUALITY_LOW
    // The billows only change the light, not the shape. This needs a single sample for each ray.
    if (covered > 0) light *= LightInCrease(Crease(eye + ray * (far / covered)));
#else
    // Add finer billows to near clouds. They only change the light, not the shape. The noise is sampled once for each
    // ray, at the mean distance from which its light comes. If the light comes from very different distances, as at soft
    // edges, this would cause grain and moving stripes, so the billows fade out there.
    if (covered > 0) {
        // Mean of _Noise3D. With a higher value, clouds would become darker as the player approaches them.
        const float MeanNoise = 0.53;
        float away = far / covered, spread = sqrt(max(farSquared / covered - away * away, 0));
        float strength = clamp(1.15 - away / 1800, 0, 1) * clamp(away / 200 - 0.4, 0, 1) * clamp(2 - spread / 30, 0, 1);
        vec3 place = NoisePlace(eye + ray * away);
        float fine = textureLod(_Noise3D, place * 2.9 + 0.37, 0).r - MeanNoise;
        float finer = textureLod(_Noise3D, place * 7.3 + 0.71, 0).r - MeanNoise;
        light *= 1 + strength * (1.6 * fine + 0.8 * finer);
    }
#endif
    if (covered > 0) light = mix(light, Haze(ray) * covered, FogShare(eye + ray * (far / covered)));
    result = vec4(light, through);
}

// Draws the clouds into a shadow map.
#pragma pass ShadowCaster
#pragma mask none
#pragma cull off
#pragma vertex
VARYING vec2 uv;
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#pragma fragment
VARYING vec2 uv;
void main() {
    const float Above = 6000;  // in metres; clouds can be this far in front of the near plane
    vec3 first = WorldFromDepth(uv, 1), last = WorldFromDepth(uv, 0);
    float end = distance(first, last) + Above;
    vec3 ray = normalize(last - first), from = first - ray * Above;
    for (float t = 0; t < end;) {
        vec3 world = from + ray * t, place = (world - _BoundsCenter.xyz) * _InvBoundSize.xyz + 0.5;
        vec3 inside = clamp(place, vec3(0), vec3(1));
        float surface = textureLod(_CloudSDF, inside, 0).r;
        if (place == inside && Carve(world, surface).x < -15) {
            vec4 clip = ToClip(world);
            gl_FragDepth = clamp(clip.z / clip.w, 0, 1);
            return;
        }
        t += max(max(surface - Bulge, distance(place, inside) / max(_InvBoundSize.x, max(_InvBoundSize.y, _InvBoundSize.z))), 25);
    }
    discard;
}

// Finds the squares of the clouds' texture that may contain clouds. All rays through a square lie inside a cone, which
// widens with the distance from the camera.
#pragma pass Squares
#pragma depth always off
#pragma cull off
#pragma vertex
void main() { gl_Position = FullScreenPosition(gl_VertexID); }
#pragma fragment
out vec4 result;

// Returns the minimum distance from a point to the nearest cloud, in metres.
float ClearAir(vec3 world) {
    const float Billows = 50;  // how far they rise above the surface
    vec3 place = (world - _CloudCenter.xyz) * _CloudInverseSize.xyz, inside = clamp(place, -0.5, 0.5);
    float surface = textureLod(_CloudField, inside + 0.5, 0).r;
    // Outside the clouds' box, combine the distance to the box with the distance from there to the nearest cloud.
    float outside = length((place - inside) / _CloudInverseSize.xyz);
    return (outside > 0 ? length(vec2(max(surface, 0), outside)) : surface) - Billows;
}

void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    ivec2 square = ivec2(pixel.x % CloudRowLength(), pixel.y * 8 + pixel.x / CloudRowLength());
    vec2 size = CloudTile / _TextureParams.xy, first = vec2(square) * size;
    vec3 eye = _CameraPosition.xyz;
    vec4 ahead = _InverseViewProjection * vec4((first + size * 0.5) * 2 - 1, 0.5, 1);
    vec4 beside = _InverseViewProjection * vec4(first * 2 - 1, 0.5, 1);
    vec3 ray = normalize(ahead.xyz / ahead.w - eye);
    float spread = 1.05 * distance(ray, normalize(beside.xyz / beside.w - eye));
    float t = 0, end = distance(eye, _CloudCenter.xyz) + length(0.5 / _CloudInverseSize.xyz);
    if (any(greaterThanEqual(first, vec2(1)))) end = 0;
    const int MostSteps = 128;
    for (int i = 0; i < MostSteps && t < end; ++i) {
        float clear = ClearAir(eye + ray * t) - t * spread;
        if (clear <= 0) break;
        t += max(clear / (1 + spread), 20);
    }
    result = vec4(t < end);
}
