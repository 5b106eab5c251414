/*
 * Reads the current environment on each call, so that surfaces follow its changes, and packs the
 * light probe's nine coefficients per colour channel into vectors for the shader.
 */
#include "match/render/terrain/LightProbeUtility.h"

#include <array>

#include "engine/render/Lighting.h"

namespace Stratolance::Match {

std::shared_ptr<Engine::Texture> LightProbeUtility::GetSceneCubemap() {
    return Engine::Environment::Current().ReflectionCube();
}

void LightProbeUtility::SetSHCoefficients(Engine::Vector3 position, Engine::Block& block) {
    static const Engine::ShaderName Linear = "_ProbeLinear", Quadratic = "_ProbeQuadratic", Final = "_ProbeFinal";
    const Engine::ProbeLight sh = Engine::Environment::Current().ProbeAt(position);
    std::array<Engine::Vector4, 3> linear, quadratic;
    for (size_t c = 0; c < 3; ++c) {
        // Harmonics store the linear terms in the order y, z, x, so 3, 1, 2 puts them in the order
        // of a normal's components. The constant term comes last.
        linear[c] = {sh[c][3], sh[c][1], sh[c][2], sh[c][0] - sh[c][6]};
        quadratic[c] = {sh[c][4], sh[c][6], 3 * sh[c][5], sh[c][7]};
    }
    block.SetArray(Linear, linear);
    block.SetArray(Quadratic, quadratic);
    block.Set(Final, Engine::Vector4{sh[0][8], sh[2][8], sh[1][8], 1});
}

}  // namespace Stratolance::Match
