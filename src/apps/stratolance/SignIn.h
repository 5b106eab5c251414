#pragma once

#include <string>

namespace Engine {
class World;
}

/// Simulates signing in to the social network. The player signs in as `identity`, so testers can switch between
/// accounts.
void SignInAs(Engine::World& world, const std::string& identity);
