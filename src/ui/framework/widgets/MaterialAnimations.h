#pragma once

#include "engine/render/Material.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// Base of components that bring a value, which an Animator moves, into the shader of one picture. Each picture gets a
/// copy of the material.
class MaterialAnimation : public Engine::Component {
public:
    void OnStart() override;
    void OnFrame() override;

protected:
    virtual void Write(Engine::Material& copy) const = 0;

    std::shared_ptr<Engine::Material> material;
    Engine::Ref<Engine::Image> image;
};

/// A light that runs round a border.
class BorderRotationController final : public MaterialAnimation {
public:
    void Describe(Engine::Fields& fields) override {
        fields("borderMaterial", material)("manualRotation", manualRotation)("borderImage", image);
    }

private:
    void Write(Engine::Material& copy) const override { copy.Set("_ManualRotation", manualRotation); }
    float manualRotation = 0;
};

/// Lets a picture dissolve.
class UIDissolveMaterialAnimation final : public MaterialAnimation {
public:
    void Describe(Engine::Fields& fields) override {
        fields("uiUnlitMaterial", material)("dissolveThreshold", dissolveThreshold)("uiImage", image);
    }

private:
    void Write(Engine::Material& copy) const override { copy.Set("_DissolveThreshold", dissolveThreshold); }
    float dissolveThreshold = 0;
};

/// Moves a pattern over a picture.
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
