#include "showroom/Island.h"
#include "showroom/WidgetGallery.h"

/// Two jets that fly a circuit over the islands.
class IslandFlight final : public Engine::Component {
public:
    void OnCreate() override { island = IslandScene::Build(); }
    void OnFrame() override { IslandScene::Fly(island, float(GetWorld().Time().Now())); }

private:
    IslandScene::Island island;
};

static const Engine::RegisterComponents<IslandFlight, WidgetGallery> registered;
