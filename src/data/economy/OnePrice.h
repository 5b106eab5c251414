#pragma once

#include "engine/base/Json.h"

namespace Stratolance {

/// JSON form of a Price or PurchaseInfo in the configuration. Finds prices with both currencies in the game's own
/// files, which are read with strict options: only one of them would be charged.
struct OnePrice {
    template <class Price>
    static void Read(const Engine::Json& json, Price& price, Engine::JsonReader& reader) {
        reader.Read(json, price);
        if (reader.Options().strict && price.soft != 0 && price.hard != 0) {
            reader.Fail("a price is either Soft or Hard, not both");
        }
    }
    template <class Price>
    static Engine::Json Write(const Price& price, const Engine::JsonWriter& writer) {
        return writer.Write(price);
    }
};

}  // namespace Stratolance
