// Draws rocks and arches on land or in the sea, which consist of the same stone as the terrain's cliffs. They are wet
// where waves reach them.
#pragma property _GrainMap noise
#pragma property _BaseColor 1 1 1 1
#include "Common.glsl"
#include "Surface.glsl"
uniform sampler2D _GrainMap;
uniform vec4 _BaseColor;

#pragma pass Forward
VARYING vec3 world;
VARYING vec3 normal;
VARYING vec3 color;
VARYING vec2 grainPlace;
VARYING vec4 haze;  // a: its share, by which the colour is already multiplied
#pragma vertex
void main() {
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    normal = NormalToWorld(vertexNormal);
    grainPlace = vertexUv;
    color = ToLinear(vertexColor.rgb * _BaseColor.rgb);
    haze.a = FogShare(world);
    haze.rgb = Haze(normalize(world - _CameraPosition.xyz)) * haze.a;
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    vec3 n = normalize(normal);
    vec3 direct = _SunColor.rgb * max(dot(n, _SunDirection.xyz), 0);
    if (direct.g > 0) direct *= StillShadow(world);
    vec3 around = Ambient(n);

    // Add fine and coarse structures. On walls, the latter look like layers of rock.
    bool level = n.y > 0.7;
    vec2 place = level ? world.xz : grainPlace;
    vec2 sunAlong = level ? _SunDirection.xz : vec2(dot(_SunDirection.xz, vec2(-n.z, n.x)), _SunDirection.y);
    vec4 grain = texture(_GrainMap, place * (2.0 / 118)) - 0.5;
    vec3 broad = texture(_GrainMap, place * vec2(1.0 / 118, 0.0131)).rgb - 0.5;
    float sunny = direct.g / max(direct.g + around.g, 1e-4);
    float rough = 1 + grain.b * 1.5 + grain.a * 0.9 + broad.b * 1.3 + dot(grain.rg * 1.4 + broad.rg, sunAlong) * (sunny * 2.4);

    float wet = mix(0.4, 1, smoothstep(1, 5, world.y + broad.b * 6));
    result = vec4(color * (direct + around) * (max(rough, 0.2) * wet) * (1 - haze.a) + haze.rgb, 1);
}

#pragma pass ShadowCaster
#pragma mask none
#pragma vertex
#include "ShadowCaster.glsl"
void main() { gl_Position = CasterPosition((_ObjectToWorld * vec4(vertexPosition, 1)).xyz, NormalToWorld(vertexNormal)); }
#pragma fragment
void main() {}
