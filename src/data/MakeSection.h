#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

// Include this header only in the Sections.cpp of each folder, which instantiates it for the sections of that folder. A
// single file with all sections would take long to compile.
template <class Data>
SectionPointer MakeSection() {
    return std::make_unique<Data>();
}

}  // namespace Stratolance
