#pragma once

namespace Engine {

class World;

/// Captions each widget with the name of its field. For developers who look at a view without the game's data; players
/// never see this.
void ShowSampleTexts(World& world);
bool ShowsSampleTexts(World& world);

}  // namespace Engine
