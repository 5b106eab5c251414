#pragma once

#include <string_view>

/// Why a popup isn't shown.
namespace Harrowen::Platform::Popups::ShowPopupErrors {

constexpr const char* OfferError = "offer-error";
constexpr const char* NetworkDisabled = "network-not-available";
constexpr const char* DisabledByGame = "disabled-popup-by-game";
constexpr const char* IdInvalid = "invalid-popupid";
constexpr const char* UnknownPopupId = "unknown-popup-id";
constexpr const char* IdNull = "null-popupid";
constexpr const char* NotInitialized = "popup-not-initialized";
constexpr const char* NotDownloaded = "popup-not-downloaded";
constexpr const char* AlreadyVisibleAndDuplicatedIdInQueue = "popup-already-visible-and-duplicated-id-in-queue";
constexpr const char* AlreadyVisibleAndMaxQueue = "popup-already-visible-and-max-queue";
constexpr const char* SamePopupRequested = "same-popup-requested";
constexpr const char* FailedToCreatePopupController = "failed-to-create-popup-controller";
constexpr const char* ResourceNotAvailable = "resources-not-available";
constexpr const char* PageFailedToLoad = "page-failed-to-load";
constexpr const char* AlreadyVisible = "popup-already-visible";
constexpr const char* OfferNotAvailable = "offer-not-available";
constexpr const char* NullOfferExecutor = "null-offer-executor";
constexpr const char* ExceptionThrown = "exception-thrown";
constexpr const char* NullPopupGameHandler = "null-popup-game-handler";
constexpr const char* OfferPriceNotFoundError = "offer-price-not-found";
constexpr const char* MissingFont = "missing-font";

/// The popup waits, and will be shown.
inline bool IsOnlyLater(std::string_view error) {
    return error == DisabledByGame || error == AlreadyVisibleAndDuplicatedIdInQueue;
}

/// Whoever asked for the popup need not ask again: the player sees it, or there is nothing left to sell.
inline bool IsSettled(std::string_view error) {
    return error == AlreadyVisible || error == OfferNotAvailable;
}

}  // namespace Harrowen::Platform::Popups::ShowPopupErrors
