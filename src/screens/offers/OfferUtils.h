#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

class RemoteConfigCollection;
class ConsumableCollection;
struct Reward;

/// Functions that read the metadata of a store product, such as an offer's title. The metadata may be null.
namespace StoreItemHelper {

Engine::Json GetStoreProductMetadata(const Harrowen::Store::Models::Product& storeProduct);
/// Returns the text with this key. Empty if the metadata has no such text.
std::string GetText(const Engine::Json& metadata, const char* key);

/// Returns "IdNotFound" if the offer has no id.
std::string GetOfferId(const Engine::Json& metadata);
std::string GetOfferTitle(const Engine::Json& metadata);
std::string GetOfferSubtitle(const Engine::Json& metadata);
/// Builds a title from a record with a localization key ("mainKey") and the keys of the texts to insert ("argKeys").
std::string GetTitle(const Engine::Json& titleObj);

}  // namespace StoreItemHelper

enum class OfferTemplateType { Card, Popup, Button };

/// Functions that create texts about offers, and the names of the templates that show them.
namespace OfferUtils {

/// Returns the address of a template, such as "JetOffer_Card" for "JetOffer".
std::string GetOfferTemplateAddressableName(const std::string& templateName, OfferTemplateType type);

/// Returns how much more the offer is worth than it costs, such as "4x value".
std::string BuildValueString(const Harrowen::Store::Models::Product& offerProduct);
/// Returns a short summary of the content, such as "Missiles + Upgraded parts + Currencies".
std::string BuildRewardsString(const Harrowen::Store::Models::Product& offerProduct,
                               const RemoteConfigCollection& configCollection);
std::string BuildRewardsString(const Reward& reward, const ConsumableCollection& collection);
/// Lists the whole content with amounts. Sets hasAircraft to true if it includes an aircraft, otherwise to false.
std::string BuildFullRewardsString(const Harrowen::Store::Models::Product& offerProduct,
                                   const ConsumableCollection& consumableCollection,
                                   const RemoteConfigCollection& configCollection, bool& hasAircraft);

}  // namespace OfferUtils

}  // namespace Stratolance
