/*
 * Builds a clickable list of help articles from a JSON file and shows the text of one article at a
 * time. OnCreate() clones section titles and article buttons into one list, in file order, and
 * records the articles in entries. Clicks and ShowArticle() both go through Choose(), which marks
 * the button and fills in the text; only ShowArticle() scrolls as well.
 */
#include "platform/services/support/desk/HelpCenterView.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/ui/Layout.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {
const Engine::RegisterComponents<HelpCenterView> registered;
}

void HelpCenterView::Describe(Engine::Fields& fields) {
    fields("backButton", backButton)("contactButton", contactButton)("articleList", articleList);
    fields("sectionTemplate", sectionTemplate)("articleTemplate", articleTemplate)("articleTitle", articleTitle);
    fields("articleText", articleText);
}

void HelpCenterView::OnCreate() {
    clicks += backButton->OnClick.Subscribe([this] { OnBack(); });
    clicks += contactButton->OnClick.Subscribe([this] { OnContact(); });
    const auto file = Engine::ReadFile(GetWorld().Options().content / "help/articles.json");
    if (!file) return;
    for (const Section& section : Engine::FromJson<std::vector<Section>>(Engine::ParseJson(*file, "help/articles"))) {
        auto& title = *sectionTemplate->Owner().Clone(articleList.Get()).Get<Engine::Text>();
        Engine::WriteText(title, section.title);
        title.Owner().SetActive(true);
        for (const Article& article : section.articles) AddArticle(section, article);
    }
}

void HelpCenterView::AddArticle(const Section& section, const Article& article) {
    auto& button = *articleTemplate->Owner().Clone(articleList.Get()).Get<Engine::Button>();
    button.Owner().SetActive(true);
    Engine::WriteText(*button.Label(), article.title);
    // Captures a copy of the id, because article belongs to a temporary list that is gone after
    // OnCreate().
    clicks += button.OnClick.Subscribe([this, id = article.id] { Choose(id); });
    entries.push_back({section.id, article, &button});
}

void HelpCenterView::ShowArticle(int64_t id) {
    if (const Entry* shown = Choose(id)) ScrollTo(*shown);
}

const HelpCenterView::Entry* HelpCenterView::Choose(int64_t id) {
    if (entries.empty()) return nullptr;
    // The entries of a section lie side by side, so a section's id finds its first article. With
    // section 10 holding articles 11 and 12, then section 20 holding 21, id 20 gives 21, id 12
    // gives 12, and id 0 falls back to 11.
    const auto found =
        std::ranges::find_if(entries, [id](const Entry& e) { return e.article.id == id || e.sectionId == id; });
    const Entry& shown = found == entries.end() ? entries.front() : *found;
    for (const Entry& entry : entries) entry.button->SetStyle(&entry == &shown ? "choice-selected" : "choice");
    Engine::WriteText(*articleTitle, shown.article.title);
    Engine::WriteText(*articleText, shown.article.text);
    return &shown;
}

void HelpCenterView::ScrollTo(const Entry& entry) {
    auto* area = articleList->GetInParents<Engine::ScrollArea>();
    if (!area || !area->Content()) return;
    Engine::LayOutNow(area->Owner());
    const auto endsOf = [](const Engine::RectTransform& rect) {
        const auto corners = rect.WorldCorners();
        return std::pair(corners[0].y, corners[2].y);
    };
    const auto [low, high] = endsOf(*area->Content());
    const auto [windowLow, windowHigh] = endsOf(area->Viewport());
    const auto [entryLow, entryHigh] = endsOf(entry.button->GetRect());
    const float window = windowHigh - windowLow, room = high - low - window;
    if (room <= 0) return;
    // The position is 0 at the lower end and 1 at the upper. For content from 0 to 1000 and a
    // window of 200, room is 800: an entry centred at 500 gives (500 - 0 - 100) / 800 = 0.5, and
    // one at 950 gives 1.06, which is clamped to 1.
    area->SetVerticalPosition(Engine::Clamp01(((entryLow + entryHigh) / 2 - low - window / 2) / room));
}

}  // namespace Dravo::Modules::CustomerSupportModule
