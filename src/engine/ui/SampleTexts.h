#pragma once

namespace Engine {

class World;

/// For looking at views that no game fills: there each widget is captioned by its field's name. Players never see that.
void ShowSampleTexts(World& world);
bool ShowsSampleTexts(World& world);

}  // namespace Engine
