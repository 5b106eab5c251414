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

/// How much loading in the background may take from the game.
enum class LoadingPriority { Low = 0, Normal = 2, High = 4 };

namespace Detail {

/// An operation, shared by all who asked for the same.
struct AssetWork {
    AssetStatus status = AssetStatus::None;
    std::string error;
    int64_t downloaded = 0, total = 0;
    std::vector<std::shared_ptr<WebProgress>> transfers;  // that run now
    TaskSource<> finished;

    virtual ~AssetWork() = default;
    void Finish(AssetStatus result, std::string problem = {});
};
template <class Value>
struct AssetWorkOf : AssetWork {
    TaskSource<Value> result;
};

}  // namespace Detail

/// An operation of Assets. Copies share one claim on what it loads: Release gives it back, at the latest the last copy
/// does, and the asset is freed once nobody claims it.
class AssetOperation {
public:
    AssetOperation() = default;
    explicit AssetOperation(std::shared_ptr<Detail::AssetWork> work)
        : claim(std::make_shared<Claim>(Claim{std::move(work)})) {}

    /// It was started and not yet released.
    bool IsValid() const { return claim && claim->work; }
    AssetStatus Status() const { return IsValid() ? claim->work->status : AssetStatus::None; }
    bool Done() const { return Status() != AssetStatus::None; }
    /// What went wrong; empty otherwise.
    std::string Error() const { return IsValid() ? claim->work->error : std::string(); }
    /// Of what it downloads; 0 when that is nothing.
    int64_t DownloadedBytes() const;
    int64_t TotalBytes() const { return IsValid() ? claim->work->total : 0; }
    /// Completes when it is over, also when it failed.
    Task<> Finished() const;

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

/// One that has a result.
template <class Value>
class AssetResult : public AssetOperation {
public:
    AssetResult() = default;
    explicit AssetResult(std::shared_ptr<Detail::AssetWorkOf<Value>> work)
        : AssetOperation(work), result(work->result.GetTask()) {}

    /// Completes with an empty value when the operation fails; Status tells.
    const Task<Value>& GetTask() const { return result; }

private:
    Task<Value> result;
};

/// Loads a world's assets. An asset's address is a name of the catalog, the path of a content file without its ending
/// ("views/LapTimer"), or the name of something that code makes: a view, a picture. Main thread only.
class Assets {
public:
    explicit Assets(World& world);
    static Assets& Of(World& world);
    static Assets& Current() { return Of(World::Current()); }

    /// By address or id. Those who ask for the same asset while it is claimed share it.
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

    /// Of a label, address or id. Fails for one that the catalog doesn't know.
    AssetResult<std::vector<AssetLocation>> LoadLocations(std::string_view key);
    /// How many bytes are still to be downloaded for it.
    AssetResult<int64_t> DownloadSize(std::string_view key);
    /// Downloads what is missing.
    AssetOperation Download(std::string_view key);

    /// The address of a web server's folder or a local one, with files named by their SHA-256.
    void SetSource(std::string_view value);
    /// Decides how many files are downloaded at once.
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

    /// An operation that is over at once.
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
    /// What went wrong; empty after success.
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
