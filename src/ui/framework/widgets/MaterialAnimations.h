#pragma once

#include "engine/render/Material.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// Base class of components that pass an animated value to the shader of one image. Each image gets its own copy of the
/// material.
class MaterialAnimation : public Engine::Component {
public:
    void OnStart() override;
    void OnFrame() override;

protected:
    virtual void Write(Engine::Material& copy) const = 0;

    std::shared_ptr<Engine::Material> material;
    Engine::Ref<Engine::Image> image;
};

/// Moves a light around a border.
class BorderRotationController final : public MaterialAnimation {
public:
    void Describe(Engine::Fields& fields) override {
        fields("borderMaterial", material)("manualRotation", manualRotation)("borderImage", image);
    }

private:
    void Write(Engine::Material& copy) const override { copy.Set("_ManualRotation", manualRotation); }
    float manualRotation = 0;
};

/// Dissolves a picture.
class UIDissolveMaterialAnimation final : public MaterialAnimation {
public:
    void Describe(Engine::Fields& fields) override {
        fields("uiUnlitMaterial", material)("dissolveThreshold", dissolveThreshold)("uiImage", image);
    }

private:
    void Write(Engine::Material& copy) const override { copy.Set("_DissolveThreshold", dissolveThreshold); }
    float dissolveThreshold = 0;
};

/// Moves a pattern across a picture.
class UIMaskAnimation final : public MaterialAnimation {
public:
    void Describe(Engine::Fields& fields) override {
        fields("HexagonMaterial", material)("MaskOffset", maskOffset)("HexagonImage", image);
    }

private:
    void Write(Engine::Material& copy) const override { copy.SetTiling("_SecondTex", {1, 1}, maskOffset); }
    Engine::Vector2 maskOffset;
};

}  // namespace Stratolance
