#pragma once

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// Makes the scroll area on its entity as high as its content, up to a limit. Keeps popups from being larger than
/// necessary.
class ScrollFitter final : public Engine::Component {
public:
    void OnLateFrame() override;
    void Describe(Engine::Fields& fields) override { fields("largestHeight", largestHeight); }

private:
    float largestHeight = 600;
    float contentHeight = -1;
};

}  // namespace Stratolance
