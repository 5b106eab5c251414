/*
 * Picks a picture by language once, when the component is created. Without a manager, a selected
 * language or an entry for that language, the default sprite is used.
 */
#include "ui/framework/widgets/LocalizedImage.h"

#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<LocalizedImage> registered;
}

void LocalizedImage::OnCreate() {
    auto manager = LocalizationManager::Instance();
    auto selected = manager ? manager->SelectedLocalizationLanguage() : nullptr;
    const Engine::Sprite* localized = selected ? localizedSprites.Find(selected->language) : nullptr;
    Owner().GetOrAdd<Engine::Image>().SetPicture(localized ? *localized : defaultSprite);
}

}  // namespace Stratolance
