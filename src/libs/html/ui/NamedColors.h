#pragma once

#include "libs/html/adapters/RAdapter.h"

namespace Html {

/// An adapter that only recognizes CSS colour names. Used to parse pages on other threads.
class NamedColors : public RAdapter {
public:
    using RAdapter::RAdapter;

protected:
    RColor GetColorInt(std::string_view colorName) const override;
};

}  // namespace Html
