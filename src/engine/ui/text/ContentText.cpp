/*
 * Treats a content text that starts with "@" as a key, which `textSource` or the widget turns into
 * words, and flips entities for languages read from the right.
 */
#include "engine/ui/text/ContentText.h"

#include "engine/ui/text/FontStore.h"
#include "engine/ui/text/Text.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<TextSource> textSource;
}

void SetTextSource(TextSource source) {
    *textSource = std::move(source);
}

std::string ReadText(std::string text) {
    if (!text.starts_with('@')) return text;
    text.erase(0, 1);
    return *textSource ? (*textSource)(text) : text;
}

void WriteText(Text& widget, const std::string& text) {
    text.starts_with('@') ? widget.SetKey(text.substr(1)) : widget.SetText(text);
}

bool ReadsFromRight(World& world) {
    return FontStore::Of(world).ReadsFromRight();
}

void MirrorForReading(Entity& entity) {
    // Replaces the whole local scale. Inside a mirrored parent the two factors cancel, -1 * -1 =
    // 1, so the child reads normally.
    entity.SetLocalScale({ReadsFromRight(entity.GetWorld()) ? -1.0f : 1.0f, 1, 1});
}

void ReadTextsAgain() {
    for (Text* text : World::Current().FindAll<Text>(true)) {
        if (!text->Key().empty()) text->SetKey(text->Key());
    }
}

}  // namespace Engine
