#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Dravo::Modules::CustomerSupportModule {

/// What helpers see of the player and his device, by the number of the help desk's field.
using Metadata = Engine::OrderedMap<int64_t, std::string>;

/// Brings players to a help desk.
class ICustomerSupportProvider {
public:
    virtual ~ICustomerSupportProvider() = default;

    virtual bool Initialized() const = 0;
    /// Goes with every ticket from now on.
    virtual void SetMetadata(const Metadata& metadata) = 0;
    virtual void ShowHelpCenter() = 0;
    virtual void ShowHelpCenterSection(int64_t sectionId) = 0;
    virtual void ShowHelpCenterArticle(int64_t articleId) = 0;
    /// The player's own tickets.
    virtual void ShowSupport() = 0;
    virtual void CreateAndShowTicket(const std::vector<std::string>& tags) = 0;
};

/// For devices without the help desk's own program: everything leads to its page on the web.
class UrlSupportProvider final : public ICustomerSupportProvider {
public:
    explicit UrlSupportProvider(std::string url) : url(std::move(url)) {}

    /// Without an address there is no help.
    bool Initialized() const override { return !url.empty(); }
    void SetMetadata(const Metadata&) override {}
    void ShowHelpCenter() override { OpenUrl(); }
    void ShowHelpCenterSection(int64_t) override { OpenUrl(); }
    void ShowHelpCenterArticle(int64_t) override { OpenUrl(); }
    void ShowSupport() override { OpenUrl(); }
    void CreateAndShowTicket(const std::vector<std::string>&) override { OpenUrl(); }

private:
    void OpenUrl() const;

    std::string url;
};

}  // namespace Dravo::Modules::CustomerSupportModule
