// Land seen from the air: a picture of the whole, with finer grain the nearer it is.
#pragma property _BaseMap white
#pragma property _GrainMap noise
#pragma property _GrainScale 0.011
#include "Common.glsl"
#include "Surface.glsl"
uniform sampler2D _BaseMap;
uniform sampler2D _GrainMap;
uniform float _GrainScale;

#pragma pass Forward
VARYING vec3 world;
VARYING vec3 normal;
VARYING vec2 uv;
#pragma vertex
void main() {
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    normal = NormalToWorld(vertexNormal);
    uv = vertexUv;
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    // Cliffs take their grain from the side.
    vec2 side = vec2((world.x - world.z) * 0.7, world.y) * _GrainScale;
    vec4 grain = mix(texture(_GrainMap, side), texture(_GrainMap, world.xz * _GrainScale),
                     smoothstep(0.5, 0.75, normal.y));
    vec4 coarse = texture(_GrainMap, world.xz * _GrainScale * 0.13);
    vec2 bumps = (grain.rg - 0.5) * 0.7 + (coarse.rg - 0.5) * 0.9;
    float shade = 0.55 + 0.5 * grain.b + 0.4 * coarse.b;
    // Stones and tufts, for those who fly low.
    float near = 1 - distance(world, _CameraPosition.xyz) / 900;
    if (near > 0) {
        vec2 place = normal.y > 0.62 ? world.xz : vec2(world.x - world.z, world.y * 1.4);
        vec4 fine = texture(_GrainMap, place * _GrainScale * 7.3);
        bumps += (fine.rg - 0.5) * (0.8 * near);
        shade *= 1 + (fine.b - 0.5) * 0.7 * near;
    }
    vec3 bumpy = normalize(normal + vec3(bumps.x, 0, bumps.y));
    vec4 base = texture(_BaseMap, uv);
    vec3 color = ToLinear(base.rgb) * shade;
    // Where waves run up, sand is wet.
    color *= mix(0.55, 1, smoothstep(0.2, 1.6, world.y + coarse.b));
    vec3 light = ShadeMatte(color, bumpy, world);
    // Molten rock shines by itself, brighter between its darker crusts.
    if (base.a > 0) light += color * (base.a * base.a * 5 * shade);
    result = vec4(WithFog(light, world), 1);
}

#pragma pass ShadowCaster
#pragma mask none
#pragma vertex
#include "ShadowCaster.glsl"
void main() { gl_Position = CasterPosition((_ObjectToWorld * vec4(vertexPosition, 1)).xyz, NormalToWorld(vertexNormal)); }
#pragma fragment
void main() {}
