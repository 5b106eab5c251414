#pragma once

#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// A popup that sells a single product, chosen for this player.
class PersonalOfferPopupData final : public IPopupData {
public:
    using IPopupData::IPopupData;
    std::string Category() const override { return Popup::PopupCategoryPersonalOffers; }

private:
    std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) override;
};

/// A popup that sells several products side by side, so that one of them looks like a bargain.
class DecoyOfferPopupData final : public IPopupData {
public:
    using IPopupData::IPopupData;
    std::string Category() const override { return Popup::PopupCategoryDecoyOffers; }

private:
    std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) override;
};

}  // namespace Harrowen::Platform::Popups
