#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Json.h"

namespace Stratolance {

/// Description of a configuration section, for developers' tools.
struct ConfigMetadata {
    std::string configName = "stratolance";
    std::string key;
    /// Type of the section's record.
    const Engine::ValueType& schema;
};

class IRemoteConfigurable {
public:
    virtual ~IRemoteConfigurable() = default;
    virtual bool ConfigOverrideEnabled() const = 0;
    virtual Stratolance::ConfigMetadata ConfigMetadata() const = 0;
    /// Takes a record of the section's type. If it is null because the server left the section out, logs an error and
    /// changes nothing.
    virtual void Load(std::shared_ptr<void> configValue) = 0;
};

template <class T = void>
class RemoteConfigurableData;

/// Common base of all sections, independent of their type. Owned by RemoteConfigCollection.
template <>
class RemoteConfigurableData<void> : public IRemoteConfigurable {
public:
    bool ConfigOverrideEnabled() const override { return true; }
    Stratolance::ConfigMetadata ConfigMetadata() const override { return {.key = key, .schema = schema}; }
    void Load(std::shared_ptr<void> configValue) override;

    const std::string& Key() const { return key; }
    /// Returns whether a record from a server has been loaded. Before that, the section contains its defaults.
    bool Loaded() const { return loaded; }
    /// Sets the default from one of the game's own files. Throws Engine::JsonError if it has unknown members.
    void SetDefault(const Engine::Json& json);
    Engine::Json ToJson() const;

    /// Returns a new record of this section's type. Throws Engine::JsonError if the JSON doesn't fit.
    std::shared_ptr<void> ReadRecord(const Engine::Json& json, Engine::JsonOptions options = {}) const;
    /// Adds a field for this section to a document with several sections. The record stays null if the document lacks
    /// the section.
    virtual void Describe(Engine::Fields& fields, std::shared_ptr<void>& record) const = 0;

protected:
    RemoteConfigurableData(const Engine::ValueType& schema, std::shared_ptr<void> record)
        : schema(schema), record(std::move(record)) {}

    virtual std::shared_ptr<void> NewRecord() const = 0;
    virtual void RepairRecord(void* fresh) const = 0;
    virtual void RaiseLoad() const = 0;
    void* Record() const { return record.get(); }
    void Replace(std::shared_ptr<void> fresh);

private:
    friend class RemoteConfigCollection;

    std::string key;
    const Engine::ValueType& schema;
    std::shared_ptr<void> record;
    /// Previous records, which are kept because callers may still hold pointers into them. There are several because a
    /// login replaces the record twice: first with the server's, then to apply the changes of the new economy.
    std::array<std::shared_ptr<void>, 3> recordsBefore;
    size_t replacements = 0;
    bool loaded = false;
};

/// Base of the configuration sections. Holds the current record, of type T; derived classes add functions to search it.
/// Pointers into a record stay valid during the next load, but not after the one that follows.
template <class T>
class RemoteConfigurableData : public RemoteConfigurableData<void> {
public:
    RemoteConfigurableData() : RemoteConfigurableData<void>(Engine::TypeOf<T>(), std::make_shared<T>()) {}

    const T& RemoteConfig() const { return *static_cast<const T*>(Record()); }

    using RemoteConfigurableData<void>::Load;
    void Load(T configValue) { Load(std::shared_ptr<void>(std::make_shared<T>(std::move(configValue)))); }

    /// Called after every load, with the new record.
    Engine::Event<const T&> onLoad;
    /// Calls the callback at once if a record has been loaded, and after every later load.
    Engine::Subscription ExecuteWhenLoaded(std::function<void(const T&)> callback) {
        Engine::Subscription subscription = onLoad.Subscribe(callback);
        if (Loaded()) callback(RemoteConfig());
        return subscription;
    }

    void Describe(Engine::Fields& fields, std::shared_ptr<void>& record) const override {
        auto typed = std::static_pointer_cast<T>(record);
        fields(Key().c_str(), typed);
        record = std::move(typed);
    }

protected:
    /// Returns the record itself. Only for constructors: later changes must use ChangeConfig.
    T& MutableConfig() { return *static_cast<T*>(Record()); }
    /// Replaces the record with a changed copy, because callers may hold pointers into it. Doesn't raise onLoad.
    template <class Change>
    void ChangeConfig(Change change) {
        auto fresh = std::make_shared<T>(RemoteConfig());
        change(*fresh);
        Replace(std::move(fresh));
    }
    /// Replaces invalid values with harmless ones and logs an error. Called for every new record before it is used.
    virtual void Repair(T&) const {}

private:
    std::shared_ptr<void> NewRecord() const override { return std::make_shared<T>(); }
    void RepairRecord(void* fresh) const override { Repair(*static_cast<T*>(fresh)); }
    void RaiseLoad() const override { onLoad(RemoteConfig()); }
};

using SectionPointer = std::unique_ptr<RemoteConfigurableData<>>;
/// Creates one section. Defined in MakeSection.h and instantiated in the Sections.cpp of each folder.
template <class Data>
SectionPointer MakeSection();

}  // namespace Stratolance
