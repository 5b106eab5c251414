/*
 * Hands out one visual per aircraft id, which chooses the engine sound and builds models for
 * matches. A visual stores only its id and fetches the recipe or the shared AircraftShape when
 * asked. It is created at the first request and kept until the collection is destroyed.
 */
#include "match/render/aircraft/AircraftVisualCollection.h"

#include "match/render/aircraft/GameplayAircraftVisualsController.h"

namespace Stratolance::Match {

using Engine::Entity;

class AircraftVisualCollection::AircraftVisual : public IAircraftVisual {
public:
    explicit AircraftVisual(std::string id) : id(std::move(id)) {}

    const std::string& Id() const override { return id; }
    Match::EngineAudioType EngineAudioType() const override {
        constexpr float Large = 16;  // metres
        const Art::JetRecipe recipe = Art::JetRecipe::For(id);
        // A length of exactly 16 counts as large. With two engines, 16 gives TwoEngineLarge and
        // 15.9 gives TwoEngineSmall.
        const bool isLarge = recipe.length >= Large;
        if (recipe.engines > 1) {
            return isLarge ? Match::EngineAudioType::TwoEngineLarge : Match::EngineAudioType::TwoEngineSmall;
        }
        return isLarge ? Match::EngineAudioType::OneEngineLarge : Match::EngineAudioType::OneEngineSmall;
    }
    Engine::Task<Engine::Ref<Entity>> NewGameplayModel(Entity& parent) const override {
        Entity& model = Entity::Create("Aircraft", &parent);
        auto& controller = model.Add<GameplayAircraftVisualsController>();
        controller.Build(id);
        controller.Show(AircraftShape::Of(id));
        co_return &model;
    }

private:
    std::string id;
};

// Constructor and destructor are defined here because the map's unique_ptr needs the complete
// AircraftVisual to delete it.
AircraftVisualCollection::AircraftVisualCollection() = default;
AircraftVisualCollection::~AircraftVisualCollection() = default;

const IAircraftVisual& AircraftVisualCollection::GetAircraftVisual(std::string_view id) const {
    auto known = visuals.find(id);
    if (known == visuals.end()) {
        // The visuals live on the heap, so references returned earlier stay valid while the map
        // grows.
        known = visuals.emplace(std::string(id), std::make_unique<AircraftVisual>(std::string(id))).first;
    }
    return *known->second;
}

}  // namespace Stratolance::Match
