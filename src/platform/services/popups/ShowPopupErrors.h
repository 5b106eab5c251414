#pragma once

#include <string_view>

/// Reasons why a popup isn't shown.
namespace Harrowen::Platform::Popups::ShowPopupErrors {

constexpr const char* OfferError = "offer-error";
constexpr const char* NetworkDisabled = "network-not-available";
constexpr const char* DisabledByGame = "disabled-popup-by-game";
constexpr const char* UnknownPopupId = "unknown-popup-id";
constexpr const char* IdNull = "null-popupid";
constexpr const char* NotInitialized = "popup-not-initialized";
constexpr const char* AlreadyVisibleAndDuplicatedIdInQueue = "popup-already-visible-and-duplicated-id-in-queue";
constexpr const char* AlreadyVisibleAndMaxQueue = "popup-already-visible-and-max-queue";
constexpr const char* SamePopupRequested = "same-popup-requested";
constexpr const char* ResourceNotAvailable = "resources-not-available";
constexpr const char* PageFailedToLoad = "page-failed-to-load";
constexpr const char* AlreadyVisible = "popup-already-visible";
constexpr const char* OfferNotAvailable = "offer-not-available";
constexpr const char* NullOfferExecutor = "null-offer-executor";
constexpr const char* ExceptionThrown = "exception-thrown";
constexpr const char* NullPopupGameHandler = "null-popup-game-handler";
constexpr const char* OfferPriceNotFoundError = "offer-price-not-found";
constexpr const char* MissingFont = "missing-font";

/// Returns whether the popup is only delayed and will be shown later.
inline bool IsOnlyLater(std::string_view error) {
    return error == DisabledByGame || error == AlreadyVisibleAndDuplicatedIdInQueue;
}

/// Returns whether there is no need to request the popup again: it is visible already, or its offer is sold out.
inline bool IsSettled(std::string_view error) {
    return error == AlreadyVisible || error == OfferNotAvailable;
}

}  // namespace Harrowen::Platform::Popups::ShowPopupErrors
