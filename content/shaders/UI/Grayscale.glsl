// Draws a picture with faded colours, for items that aren't selected.
#include "InterfacePicture.glsl"
void main() {
    vec4 picture = texture(_MainTex, uv) * color;
    vec3 gray = vec3(dot(picture.rgb, vec3(0.299, 0.587, 0.114)));
    result = vec4(mix(gray, picture.rgb, 0.6), picture.a);
}
