/*
 * Finds assets of type T by building a filter text, asking AssetDatabase for matching GUIDs,
 * turning these into paths and loading each path. AssetFinder holds no state, and every search for
 * assets goes through FindAssetPaths.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Format.h"
#include "engine/base/TypeName.h"

/// Searches for assets in an editor. The game has no editor, so all searches return nothing. No program uses this file
/// yet.
namespace Dravo::Toolbox {

struct AssetDatabase {
    static std::vector<std::string> FindAssets(const std::string& /*filter*/,
                                               const std::vector<std::string>& /*searchInFolders*/ = {}) {
        return {};
    }
    static std::string GUIDToAssetPath(const std::string& /*guid*/) { return {}; }
    template <class T>
    static std::shared_ptr<T> LoadAssetAtPath(const std::string& /*path*/) {
        return nullptr;
    }
};

template <class T>
struct AssetFinder {
    static std::vector<std::shared_ptr<T>> FindAssets(const std::string& name = {},
                                                      const std::vector<std::string>& searchPaths = {}) {
        std::vector<std::shared_ptr<T>> found;
        for (const std::string& path : FindAssetPaths(name, searchPaths)) {
            // The result of each load is added unchecked, so the list has one entry per path, in
            // the same order, and an entry is null if its load returned null.
            found.push_back(AssetDatabase::LoadAssetAtPath<T>(path));
        }
        return found;
    }
    static std::vector<std::string> FindAssetPaths(const std::string& name = {},
                                                   const std::vector<std::string>& searchPaths = {}) {
        // For a type Texture and the name "rock" this gives "t:Texture rock". An empty name leaves
        // just the type and a trailing space.
        const std::string filter = Engine::Format("t:{0} {1}", Engine::TypeName(typeid(T)), name);
        std::vector<std::string> paths;
        for (const std::string& guid : AssetDatabase::FindAssets(filter, searchPaths)) {
            paths.push_back(AssetDatabase::GUIDToAssetPath(guid));
        }
        return paths;
    }
    static std::shared_ptr<T> FindFirstAsset(const std::string& name = {}) {
        // All matches are loaded, even though only the first is returned.
        const auto found = FindAssets(name);
        return found.empty() ? nullptr : found.front();
    }
};

}  // namespace Dravo::Toolbox
