#pragma once

#include <string>

namespace Engine {
class World;
}

/// Simulates signing in to a social network. The player signs in as `identity`, so testers can switch between accounts.
void SignInAs(Engine::World& world, const std::string& identity);
