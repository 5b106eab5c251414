// A picture without its colours, for what isn't chosen.
#include "InterfacePicture.glsl"
void main() {
    vec4 picture = texture(_MainTex, uv) * color;
    result = vec4(vec3(dot(picture.rgb, vec3(0.299, 0.587, 0.114))), picture.a);
}
