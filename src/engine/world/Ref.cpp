#include "engine/world/Ref.h"

namespace Engine {

Object::~Object() {
    EndLife();
    life->Release();
}

}  // namespace Engine
