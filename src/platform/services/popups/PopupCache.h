#pragma once

#include <filesystem>
#include <set>

#include "engine/base/KeptFiles.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Stores popups on the device's disk. Each popup has a folder with its data, its pictures and its page, and a file
/// that marks it as complete. Ids and file names come from a server, so names that could lead to another folder are
/// refused. All functions that write throw std::runtime_error if they fail.
class PopupCache {
public:
    explicit PopupCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    /// Throws std::runtime_error if the id can't be the name of a folder.
    std::filesystem::path GetPopupFolderPath(const std::string& popupId) const;
    std::filesystem::path GetPopupHtmlPath(const std::string& popupId) const {
        return GetPopupFolderPath(popupId) / "index.html";
    }
    /// Returns the name of the picture's placeholder in the page, without the braces.
    static std::string KeyOf(const RemoteImageData& picture) {
        return picture.ImageKey.empty() ? "background-image" : picture.ImageKey;
    }
    /// Throws std::runtime_error if the picture's name can't be a file name.
    std::filesystem::path PictureFile(const std::string& popupId, const RemoteImageData& picture) const;

    /// Returns false if the disk is nearly full. Don't store popups then.
    bool HasRoom() const { return Engine::HasRoomToKeep(folder); }
    /// Empty if the popup isn't stored completely.
    std::optional<Popup> Load(const std::string& popupId) const;
    /// Deletes the popup's old files and stores its data.
    void Begin(const Popup& popup) const;
    /// Writes the page, with pictures and texts in place of their placeholders. If a placeholder has several pictures,
    /// `order` is the index of the one to use.
    void WritePage(const IPopupData& popup, const Texts& additionalTransformation, size_t order) const;
    /// Marks the popup as complete. Does nothing if Begin() wasn't called for it.
    void Finish(const std::string& popupId) const;
    /// Deletes all popups except these.
    void Keep(const std::set<std::string>& popupIds) const;

private:
    std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Popups
