#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "platform/services/support/Metadata.h"
#include "platform/services/support/TicketForms.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Brings players to a help desk.
class ICustomerSupportProvider {
public:
    virtual ~ICustomerSupportProvider() = default;

    virtual bool Initialized() const = 0;
    Engine::Event<> OnInitializedSuccess, OnInitializedFailed;
    virtual void Initialize() {}
    /// What it knows itself; goes with every ticket too.
    virtual Metadata GetMetadata() const { return {}; }
    /// Goes with every ticket from now on.
    virtual void SetMetadata(const Metadata& metadata) = 0;
    virtual void ShowHelpCenter() = 0;
    virtual void ShowHelpCenterSection(int64_t sectionId) = 0;
    virtual void ShowHelpCenterArticle(int64_t articleId) = 0;
    /// A new ticket, for which the player chooses a category.
    virtual void ShowSupport() = 0;
    /// The tags say what the new ticket is about.
    virtual void CreateAndShowTicket(const std::vector<std::string>& tags) = 0;
    virtual void CreateAndShowTicket(const ZendeskForm& form, const std::vector<std::string>& tags) = 0;
    /// Gives way to the game, if it covers that.
    virtual void Close() {}
};

/// For installations that help on a page of the web: everything leads there.
class UrlSupportProvider final : public ICustomerSupportProvider {
public:
    explicit UrlSupportProvider(std::string url) : url(std::move(url)) {}

    bool Initialized() const override { return true; }
    void SetMetadata(const Metadata&) override {}
    void ShowHelpCenter() override { OpenUrl(); }
    void ShowHelpCenterSection(int64_t) override { OpenUrl(); }
    void ShowHelpCenterArticle(int64_t) override { OpenUrl(); }
    void ShowSupport() override { OpenUrl(); }
    void CreateAndShowTicket(const std::vector<std::string>&) override { OpenUrl(); }
    void CreateAndShowTicket(const ZendeskForm&, const std::vector<std::string>&) override { OpenUrl(); }

private:
    void OpenUrl() const;

    const std::string url;
};

/// Does nothing.
class NullSupportProvider : public ICustomerSupportProvider {
public:
    bool Initialized() const override { return true; }
    void SetMetadata(const Metadata&) override {}
    void ShowHelpCenter() override {}
    void ShowHelpCenterSection(int64_t) override {}
    void ShowHelpCenterArticle(int64_t) override {}
    void ShowSupport() override {}
    void CreateAndShowTicket(const std::vector<std::string>&) override {}
    void CreateAndShowTicket(const ZendeskForm&, const std::vector<std::string>&) override {}
};

}  // namespace Dravo::Modules::CustomerSupportModule
