#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Html {

/// Stores images of web pages in the player's data folder. Copies can be used on any thread.
class PageCache {
public:
    /// Uses the data folder of the current world. Without a data folder, nothing is stored.
    PageCache();

    std::optional<std::string> Read(std::string_view address) const;
    /// Deletes the oldest images if the cache is full.
    void Write(std::string_view address, std::string_view content) const;
    void Clear() const;

private:
    void KeepNewest() const;
    std::filesystem::path FileOf(std::string_view address) const;

    /// Empty if nothing is stored.
    std::filesystem::path folder;
};

}  // namespace Html
