#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class GameplayInitializer;
class MetagameCacheCollection;
class ViewControllerFactory;

class HangarView final : public RegularView {
public:
    Engine::Ref<Engine::Text> playerNameText;
    Engine::Ref<Engine::Button> battleButton;

    void Describe(Engine::Fields& fields) override {
        fields("playerNameText", playerNameText)("battleButton", battleButton);
    }
};

/// Home: where the player is between matches.
class HangarViewController final : public ViewControllerImplementation<HangarView> {
public:
    HangarViewController(ViewControllerFactory& factory, MetagameCacheCollection& caches, GameplayInitializer* gameplay)
        : factory(factory), caches(caches), gameplay(gameplay) {}

private:
    void Present() override;

    ViewControllerFactory& factory;
    MetagameCacheCollection& caches;
    GameplayInitializer* gameplay;
};

}  // namespace Stratolance
