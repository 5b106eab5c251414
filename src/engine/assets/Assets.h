#pragma once

#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/assets/AssetForms.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"

namespace Engine {

enum class AssetStatus { None, Succeeded, Failed };

/// How much background loading may slow down the game.
enum class LoadingPriority { Low = 0, Normal = 2, High = 4 };

namespace Detail {

/// A running or finished operation. All callers who request the same asset share it.
struct AssetWork {
    AssetStatus status = AssetStatus::None;
    std::string error;
    int64_t downloaded = 0, total = 0;
    std::vector<std::shared_ptr<WebProgress>> transfers;  // downloads that are running
    TaskSource<> finished;

    virtual ~AssetWork() = default;
    void Finish(AssetStatus result, std::string problem = {});
};
template <class Value>
struct AssetWorkOf : AssetWork {
    TaskSource<Value> result;
};

}  // namespace Detail

/// An operation of Assets, such as loading or downloading. It keeps the loaded asset in memory until Release is called
/// or the last copy of this object is destroyed. An asset is freed when no operation keeps it any more.
class AssetOperation {
public:
    AssetOperation() = default;
    explicit AssetOperation(std::shared_ptr<Detail::AssetWork> work)
        : claim(std::make_shared<Claim>(Claim{std::move(work)})) {}

    /// Returns true if an operation was started and Release hasn't been called.
    bool IsValid() const { return claim && claim->work; }
    AssetStatus Status() const { return IsValid() ? claim->work->status : AssetStatus::None; }
    bool Done() const { return Status() != AssetStatus::None; }
    /// Returns the error message; empty if the operation didn't fail.
    std::string Error() const { return IsValid() ? claim->work->error : std::string(); }
    /// Returns how many bytes of TotalBytes have been downloaded. Both are 0 if nothing needs to be downloaded.
    int64_t DownloadedBytes() const;
    int64_t TotalBytes() const { return IsValid() ? claim->work->total : 0; }
    /// Completes when the operation ends, even if it fails.
    Task<> Finished() const;

    /// Allows the asset to be freed. Affects all copies of this object.
    void Release() {
        if (claim) claim->work.reset();
    }
    friend bool operator==(const AssetOperation& a, const AssetOperation& b) {
        return (a.claim ? a.claim->work : nullptr) == (b.claim ? b.claim->work : nullptr);
    }

protected:
    struct Claim {
        std::shared_ptr<Detail::AssetWork> work;
    };
    std::shared_ptr<Claim> claim;
};

/// An operation that returns a value.
template <class Value>
class AssetResult : public AssetOperation {
public:
    AssetResult() = default;
    explicit AssetResult(std::shared_ptr<Detail::AssetWorkOf<Value>> work)
        : AssetOperation(work), result(work->result.GetTask()) {}

    /// Returns the result. If the operation fails, the task completes with an empty value, so check Status.
    const Task<Value>& GetTask() const { return result; }

private:
    Task<Value> result;
};

/// Loads the assets of a world. The address of an asset is its name in the catalog, the path of a content file without
/// its extension ("views/LapTimer"), or the name of something that is generated in code, such as a view or a picture.
/// Main thread only.
class Assets {
public:
    explicit Assets(World& world);
    static Assets& Of(World& world);
    static Assets& Current() { return Of(World::Current()); }

    /// Loads an asset by its address or id. If it is in memory already, the same value is returned.
    template <class T>
    AssetResult<typename AssetForm<T>::Value> Load(std::string_view key) {
        return Load<T>(Locate(key));
    }
    template <class T>
    AssetResult<typename AssetForm<T>::Value> Load(const AssetLocation& location) {
        using Work = Detail::AssetWorkOf<typename AssetForm<T>::Value>;
        std::weak_ptr<Detail::AssetWork>& known = loaded[{typeid(T), location.address}];
        auto work = std::static_pointer_cast<Work>(known.lock());
        if (!work || work->status == AssetStatus::Failed) {
            work = std::make_shared<Work>();
            known = work;
            Complete(work, AssetForm<T>::Load(location));
        }
        return AssetResult(work);
    }

    /// Finds the assets that have this label, address or id. Fails if the catalog doesn't contain it.
    AssetResult<std::vector<AssetLocation>> LoadLocations(std::string_view key);
    /// Returns how many bytes must still be downloaded for the assets that have this label, address or id.
    AssetResult<int64_t> DownloadSize(std::string_view key);
    /// Downloads the missing files of the assets that have this label, address or id.
    AssetOperation Download(std::string_view key);

    /// Sets where downloads come from: the URL of a web server's folder, or the path of a local one. The files in it
    /// are named by their SHA-256 checksum.
    void SetSource(std::string_view value);
    /// Sets how many files are downloaded at the same time.
    void SetPriority(LoadingPriority value) { priority = value; }
    LoadingPriority Priority() const { return priority; }

private:
    template <class Value>
    static Task<> Complete(std::shared_ptr<Detail::AssetWorkOf<Value>> work, Task<Value> loading) {
        Value value{};
        std::string problem;
        try {
            value = co_await loading;
        } catch (const std::exception& error) {
            problem = error.what();
        }
        work->result.Complete(std::move(value));
        work->Finish(problem.empty() ? AssetStatus::Succeeded : AssetStatus::Failed, problem);
    }

    /// Returns an operation that is already complete.
    template <class Value, class Find>
    static AssetResult<Value> Answer(Find find) {
        auto work = std::make_shared<Detail::AssetWorkOf<Value>>();
        try {
            work->result.Complete(find());
            work->Finish(AssetStatus::Succeeded);
        } catch (const std::exception& error) {
            work->result.Complete(Value{});
            work->Finish(AssetStatus::Failed, error.what());
        }
        return AssetResult<Value>(work);
    }

    using Entry = std::pair<std::string, CatalogEntry>;
    std::vector<const Entry*> Find(std::string_view key) const;
    std::vector<const Entry*> Missing(std::string_view key) const;
    AssetLocation Locate(std::string_view key) const;
    AssetLocation LocationOf(const Entry& entry) const;
    std::filesystem::path DownloadOf(const CatalogEntry& entry) const;
    std::filesystem::path ContentFile(std::string_view path) const;
    Task<> Fetch(std::shared_ptr<Detail::AssetWork> work, std::vector<const Entry*> missing);
    Task<> FetchNext(std::shared_ptr<Detail::AssetWork> work, std::shared_ptr<std::vector<const Entry*>> queue);
    /// Downloads a file. Returns an error message; empty if it succeeded.
    Task<std::string> FetchFile(std::shared_ptr<Detail::AssetWork> work, const CatalogEntry& entry);

    World& world;
    AssetCatalog catalog;
    std::filesystem::path folder;
    std::string source;
    LoadingPriority priority = LoadingPriority::Normal;
    int downloads = 0;
    std::map<std::pair<std::type_index, std::string>, std::weak_ptr<Detail::AssetWork>> loaded;
};

}  // namespace Engine
