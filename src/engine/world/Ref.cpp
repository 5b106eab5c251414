/*
 * Implements the error for empty Refs and the end of an Object's life.
 */
#include "engine/world/Ref.h"

#include <stdexcept>

#include "engine/base/TypeName.h"

namespace Engine {

void Detail::ThrowNoObject(const std::type_info& pointer) {
    std::string name = TypeName(pointer);
    // Removes the star of the pointer type.
    name.pop_back();
    throw std::logic_error("there is no " + name + ", or it was destroyed");
}

Object::~Object() {
    EndLife();
    // Remaining Refs keep the record, so they can still test false.
    life->Release();
}

}  // namespace Engine
