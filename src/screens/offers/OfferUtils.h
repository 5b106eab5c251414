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

/// Reads what the server says of a store product besides its price and content. Null metadata is that of a product
/// without any; every reader accepts it.
namespace StoreItemHelper {

Engine::Json GetStoreProductMetadata(const Harrowen::Store::Models::Product& storeProduct);
/// The text of a member; empty when there is none.
std::string GetText(const Engine::Json& metadata, const char* key);

/// "IdNotFound" without one.
std::string GetOfferId(const Engine::Json& metadata);
std::string GetOfferTitle(const Engine::Json& metadata);
std::string GetOfferSubtitle(const Engine::Json& metadata);
/// Of a record with a "mainKey" and the "argKeys" of what fills its places.
std::string GetTitle(const Engine::Json& titleObj);

}  // namespace StoreItemHelper

enum class OfferTemplateType { Card, Popup, Button };

/// Texts about offers, and how each of their looks is named.
namespace OfferUtils {

/// "JetOffer_Card" for "JetOffer".
std::string GetOfferTemplateAddressableName(const std::string& templateName, OfferTemplateType type);

/// "4x value"
std::string BuildValueString(const Harrowen::Store::Models::Product& offerProduct);
/// A short line: "Missiles + Upgraded parts + Currencies".
std::string BuildRewardsString(const Harrowen::Store::Models::Product& offerProduct,
                               const RemoteConfigCollection& configCollection);
std::string BuildRewardsString(const Reward& reward, const ConsumableCollection& collection);
/// Everything, with amounts.
std::string BuildFullRewardsString(const Harrowen::Store::Models::Product& offerProduct,
                                   const ConsumableCollection& consumableCollection,
                                   const RemoteConfigCollection& configCollection, bool& hasAircraft);

}  // namespace OfferUtils

}  // namespace Stratolance
