#pragma once

#include <filesystem>
#include <set>

#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// The popups on this device's disk: a folder for each, with its record, its pictures, its page, and a file that says
/// that all of it is there. Names come from a server: those that would lead elsewhere are refused. Everything that
/// writes throws std::runtime_error.
class PopupCache {
public:
    explicit PopupCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    /// Throws for an id that can't name one.
    std::filesystem::path GetPopupFolderPath(const std::string& popupId) const;
    std::filesystem::path GetPopupHtmlPath(const std::string& popupId) const {
        return GetPopupFolderPath(popupId) / "index.html";
    }
    /// What stands for it in the page.
    static std::string KeyOf(const RemoteImageData& picture) {
        return picture.ImageKey.empty() ? "background-image" : picture.ImageKey;
    }
    /// Throws for a name that no picture can have.
    std::filesystem::path PictureFile(const std::string& popupId, const RemoteImageData& picture) const;

    /// None when it isn't there as a whole.
    std::optional<Popup> Load(const std::string& popupId) const;
    /// Begins anew with the popup's record.
    void Begin(const Popup& popup) const;
    /// With pictures and texts in place of their placeholders.
    void WritePage(const IPopupData& popup, const Texts& additionalTransformation, size_t order) const;
    /// Does nothing when the record couldn't be written.
    void Finish(const std::string& popupId) const;
    /// Deletes all other popups.
    void Keep(const std::set<std::string>& popupIds) const;

private:
    std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Popups
