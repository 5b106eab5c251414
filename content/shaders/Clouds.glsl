// How much of something in the air is seen from the camera through the clouds between them. For vertices.
uniform sampler3D _CloudField;    // metres to the surface, negative inside
uniform vec4 _CloudCenter;        // with the density; 0 without clouds
uniform vec4 _CloudInverseSize;   // with the thickening per metre

float SeenThroughClouds(vec3 world) {
    if (_CloudCenter.w == 0) return 1;
    const int Steps = 12;
    vec3 start = (_CameraPosition.xyz - _CloudCenter.xyz) * _CloudInverseSize.xyz + 0.5;
    vec3 way = (world - _CameraPosition.xyz) * _CloudInverseSize.xyz;
    float thick = 0;
    for (int i = 0; i < Steps; ++i) {
        float surface = textureLod(_CloudField, start + way * ((float(i) + 0.5) / Steps), 0).r;
        thick += clamp(-surface * _CloudInverseSize.w, 0, 1);
    }
    return exp(-thick / Steps * distance(world, _CameraPosition.xyz) * _CloudCenter.w);
}
