#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "platform/services/support/Metadata.h"
#include "platform/services/support/TicketForms.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Base class for the ways in which players can reach customer support.
class ICustomerSupportProvider {
public:
    virtual ~ICustomerSupportProvider() = default;

    virtual bool Initialized() const = 0;
    Engine::Event<> OnInitializedSuccess, OnInitializedFailed;
    virtual void Initialize() {}
    /// Returns information that the provider itself adds to every ticket.
    virtual Metadata GetMetadata() const { return {}; }
    /// Sets the information that is sent with every ticket from now on.
    virtual void SetMetadata(const Metadata& metadata) = 0;
    virtual void ShowHelpCenter() = 0;
    virtual void ShowHelpCenterSection(int64_t sectionId) = 0;
    virtual void ShowHelpCenterArticle(int64_t articleId) = 0;
    /// Opens a new ticket, for which the player chooses a category.
    virtual void ShowSupport() = 0;
    /// Opens a new ticket. The tags describe what it is about.
    virtual void CreateAndShowTicket(const std::vector<std::string>& tags) = 0;
    virtual void CreateAndShowTicket(const ZendeskForm& form, const std::vector<std::string>& tags) = 0;
    /// Closes the help desk if it covers the game.
    virtual void Close() {}
};

/// Opens the same web page for every kind of request. Used if CustomerSupportConfiguration::helpSite is set.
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

/// A provider that does nothing.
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
