#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/ScrollArea.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Shows articles with answers to common questions. They are loaded from content/help/articles.json.
class HelpCenterView final : public Engine::Component {
public:
    struct Article {
        int64_t id = 0;
        std::string title, text;
        void Describe(Engine::Fields& fields) { fields("id", id)("title", title)("text", text); }
    };
    struct Section {
        int64_t id = 0;
        std::string title;
        std::vector<Article> articles;
        void Describe(Engine::Fields& fields) { fields("id", id)("title", title)("articles", articles); }
    };

    /// Shows the article with this id, or the first article of the section with this id, and scrolls the list to its
    /// title. Shows the very first article if the id is unknown.
    void ShowArticle(int64_t id);

    Engine::Event<> OnBack, OnContact;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void AddArticle(const Section& section, const Article& article);

    struct Entry {
        int64_t sectionId;
        Article article;
        Engine::Ref<Engine::Button> button;
    };
    /// Like ShowArticle, but doesn't scroll. Returns the chosen entry; null if there are no articles.
    const Entry* Choose(int64_t id);
    /// Scrolls the list so that the entry is in its middle, as far as possible.
    void ScrollTo(const Entry& entry);

    Engine::Ref<Engine::Button> backButton, contactButton, articleTemplate;
    Engine::Ref<Engine::Text> sectionTemplate, articleTitle, articleText;
    Engine::Ref<Engine::Entity> articleList;
    std::vector<Entry> entries;
    Engine::Subscriptions clicks;
};

}  // namespace Dravo::Modules::CustomerSupportModule
