/*
 * Keeps each popup in a folder of its own and uses a marker file to tell complete popups from
 * partial ones. Begin() empties the folder and writes the data record, then the pictures and the
 * page are added, and Finish() writes the marker last. Load() returns a popup only if it finds
 * both the marker and a readable record. The paths for all of these come from
 * GetPopupFolderPath(), which checks the id first.
 */
#include "platform/services/popups/PopupCache.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "platform/core/utilities/FileNames.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr const char* DoneFile = "done.bin";

std::string NameOf(const RemoteImageData& picture) {
    return Engine::Replace(picture.ImageName, "resources/", "");
}

std::string MetadataFile(const std::string& popupId) {
    return popupId + ".metadata";
}

}  // namespace

std::filesystem::path PopupCache::GetPopupFolderPath(const std::string& popupId) const {
    // The check must come before the id is joined to the folder, because an absolute path would
    // replace the folder and ".." would leave it.
    if (!IsPlainName(popupId)) throw std::runtime_error("invalid popup id: " + popupId);
    if (IsBehindLink(folder / popupId))
        throw std::runtime_error("popups aren't stored, because their folder is a symbolic link");
    return folder / popupId;
}

std::filesystem::path PopupCache::PictureFile(const std::string& popupId, const RemoteImageData& picture) const {
    const std::string name = NameOf(picture);
    // The other names belong to the page, the marker and the record, for example "p1.metadata" for
    // popup "p1". A picture with such a name would overwrite them.
    if (!IsPlainName(name) || name == "index.html" || name == DoneFile || name == MetadataFile(popupId)) {
        throw std::runtime_error("invalid picture name: " + name);
    }
    return GetPopupFolderPath(popupId) / name;
}

std::optional<Popup> PopupCache::Load(const std::string& popupId) const {
    const std::filesystem::path path = GetPopupFolderPath(popupId);
    if (!std::filesystem::exists(path / DoneFile)) return std::nullopt;
    try {
        const auto record = Engine::ReadFile(path / MetadataFile(popupId));
        if (record) return Engine::FromJson<Popup>(*record);
    } catch (const std::runtime_error&) {
        // Treat a damaged record like a missing one.
    }
    return std::nullopt;
}

void PopupCache::Begin(const Popup& popup) const {
    const std::filesystem::path path = GetPopupFolderPath(popup.Identifier);
    // This also removes the old marker, so Load() returns nothing until Finish() is called again.
    std::filesystem::remove_all(path);
    std::filesystem::create_directories(path);
    Engine::ReplaceFile(path / MetadataFile(popup.Identifier), Engine::ToJsonText(popup));
}

void PopupCache::WritePage(const IPopupData& popup, const Texts& additionalTransformation, size_t order) const {
    Engine::OrderedMap<std::string, std::vector<std::string>> pictures;
    // Groups the pictures by placeholder. If a.png and b.png both have the key "hero", "{{hero}}"
    // gets the list a.png, b.png.
    for (const RemoteImageData& picture : popup.Images)
        pictures["{{" + KeyOf(picture) + "}}"].push_back(NameOf(picture));
    std::string page = popup.Html;
    for (const auto& [placeholder, names] : pictures) {
        // With two names, order 1 picks the second, and order 2 or more falls back to the first.
        page = Engine::Replace(page, placeholder, names[order < names.size() ? order : 0]);
    }
    // These placeholders are used exactly as given. Unlike the picture keys, they get no braces
    // here.
    for (const auto& [placeholder, text] : additionalTransformation) page = Engine::Replace(page, placeholder, text);
    Engine::ReplaceFile(GetPopupHtmlPath(popup.Id), page + "\n");
}

void PopupCache::Finish(const std::string& popupId) const {
    const std::filesystem::path path = GetPopupFolderPath(popupId);
    if (std::filesystem::exists(path / MetadataFile(popupId))) {
        Engine::ReplaceFile(path / DoneFile, std::string(1, '\0'));
    }
}

void PopupCache::Keep(const std::set<std::string>& popupIds) const {
    std::vector<std::filesystem::path> others;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string id = entry.path().filename();
        // A folder counts as a popup only if it holds a record named after itself, so other
        // folders in this place are left alone.
        const bool isPopup = std::filesystem::exists(entry.path() / MetadataFile(id)) && !IsBehindLink(entry.path());
        if (isPopup && !popupIds.contains(id)) others.push_back(entry);
    }
    // Deletes after the loop, because it is unspecified whether a directory iterator notices
    // changes made while it runs.
    for (const std::filesystem::path& other : others) std::filesystem::remove_all(other);
}

}  // namespace Harrowen::Platform::Popups
