#pragma once

#include "libs/html/adapters/RAdapter.h"

namespace Html {

/// Knows the colours that style sheets may call by name, and nothing else. For reading pages on other threads.
class NamedColors : public RAdapter {
public:
    using RAdapter::RAdapter;

protected:
    RColor GetColorInt(std::string_view colorName) const override;
};

}  // namespace Html
