#pragma once

#include "engine/generate/CloudField.h"
#include "engine/generate/Sky.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

/// Soft round pictures of smoke with ragged edges, four to a texture.
const std::shared_ptr<Engine::Texture>& PuffTexture();

/// Clouds made of some thousand puffs that turn towards the camera, lit by the sun through the field around them.
class PuffClouds final : public Engine::MeshRenderer {
public:
    void Build(const Engine::CloudField& field, const Engine::SkyRecipe& sky);
    Engine::Ref<Engine::Camera> camera;

    /// Once the camera stands where it will be drawn from.
    void Face();

private:
    struct Puff {
        Engine::Vector3 position;
        float size, turn;
        int picture;
        Engine::Color color;
    };
    std::vector<Puff> puffs;
    std::vector<std::pair<float, int>> order;
    std::shared_ptr<Engine::Mesh> faces = std::make_shared<Engine::Mesh>("Clouds");
};
