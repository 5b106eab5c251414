#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace Engine {

/// An asset that is no plain content file of the program.
struct CatalogEntry {
    /// Another name for it, made by tools.
    std::string id;
    std::vector<std::string> labels;
    /// In the content folder; left out: found by the address.
    std::string file;
    /// Of files that are downloaded; others come with the program.
    int64_t size = 0;
    std::string sha256;

    bool Downloaded() const { return !sha256.empty(); }
    void Describe(Fields& fields) { fields("id", id)("labels", labels)("file", file)("size", size)("sha256", sha256); }
};

/// content/assets/Catalog.json: which assets belong together under a label, and which are downloaded.
struct AssetCatalog {
    /// Labels that are known even if nothing belongs to them.
    std::vector<std::string> labels;
    /// By address.
    OrderedMap<std::string, CatalogEntry> assets;

    void Describe(Fields& fields) { fields("labels", labels)("assets", assets); }
};

/// Where the content of an asset is.
struct AssetLocation {
    std::string address;
    /// Empty when there is none: such assets are made by their name.
    std::filesystem::path file;
    /// What a downloaded file must contain.
    std::string sha256 = {};

    friend bool operator==(const AssetLocation&, const AssetLocation&) = default;
};

}  // namespace Engine
