#pragma once

#include "engine/world/Task.h"

/// Starts what runs in the background of every game. Ends when the texts are there in the player's language. The first
/// scene must be loaded: it carries the texts.
Engine::Task<> StartServices();
