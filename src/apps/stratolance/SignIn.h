#pragma once

#include <string>

namespace Engine {
class World;
}

/// Lets testers sign in to the social network under any name, because the default one knows only one player.
void SignInAs(Engine::World& world, const std::string& identity);
