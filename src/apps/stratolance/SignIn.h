#pragma once

#include <string>

namespace Engine {
class World;
}

/// In place of a social network that knows one player only.
void SignInAs(Engine::World& world, const std::string& identity);
