#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "ui/framework/View.h"

namespace Stratolance {

/// A view that is drawn by a camera of its own, in front of its parent view. Unlike other views, its entity isn't moved
/// below the parent's.
class CanvasView : public View {
public:
    Engine::Ref<Engine::Canvas> canvas;
    Engine::Ref<Engine::Camera> camera;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Fullscreen; }
    View* Parent() const override { return parentView.Get(); }
    void OnInstantiate() override {}
    void AddAsSubview(View* parent) override {
        parentView = parent;
        if (parent) camera->order = int(parent->GetDepth()) + 1;
    }
    float GetDepth() const override { return float(camera->order); }
    void Describe(Engine::Fields& fields) override { fields("canvas", canvas)("camera", camera); }

private:
    Engine::Ref<View> parentView;
};

}  // namespace Stratolance
