#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

// For the files that instantiate it, each for the sections of its folder: all in one would take long to compile.
template <class Data>
SectionPointer MakeSection() {
    return std::make_unique<Data>();
}

}  // namespace Stratolance
