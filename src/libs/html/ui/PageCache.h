#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Html {

/// Pictures of pages, kept in the player's own data folder for the next time. Copies may go to any thread.
class PageCache {
public:
    /// Of the current world; one without a data folder keeps nothing.
    PageCache();

    std::optional<std::string> Read(std::string_view address) const;
    /// The oldest give way to new ones.
    void Write(std::string_view address, std::string_view content) const;
    void Clear() const;

private:
    void KeepNewest() const;
    std::filesystem::path FileOf(std::string_view address) const;

    /// Empty when nothing is kept.
    std::filesystem::path folder;
};

}  // namespace Html
