#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Json.h"

namespace Stratolance {

/// What tools are told about a configuration section.
struct ConfigMetadata {
    std::string configName = "stratolance";
    std::string key;
    /// Of its record.
    const Engine::ValueType& schema;
};

class IRemoteConfigurable {
public:
    virtual ~IRemoteConfigurable() = default;
    virtual bool ConfigOverrideEnabled() const = 0;
    virtual Stratolance::ConfigMetadata ConfigMetadata() const = 0;
    /// Takes a record of the section's type; null, as for a section that the server left out, changes nothing but the
    /// log.
    virtual void Load(std::shared_ptr<void> configValue) = 0;
};

template <class T = void>
class RemoteConfigurableData;

/// What the holders of all sections have in common. They belong to the RemoteConfigCollection.
template <>
class RemoteConfigurableData<void> : public IRemoteConfigurable {
public:
    bool ConfigOverrideEnabled() const override { return true; }
    Stratolance::ConfigMetadata ConfigMetadata() const override { return {.key = key, .schema = schema}; }
    void Load(std::shared_ptr<void> configValue) override;

    const std::string& Key() const { return key; }
    /// Whether a server's record has come; until then the section holds its default.
    bool Loaded() const { return loaded; }
    /// From a file of the game's own: unknown members are errors, too.
    void SetDefault(const Engine::Json& json);
    Engine::Json ToJson() const;

    /// A record of this section's type. Throws Engine::JsonError for JSON that doesn't fit.
    std::shared_ptr<void> ReadRecord(const Engine::Json& json, Engine::JsonOptions options = {}) const;
    /// For documents of several sections: a field that holds a record of this section's type, or none.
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
    /// What was handed out from them lives on while its users move to the new one. A login replaces a record twice: by
    /// its own, and by that with the changes of the new economy.
    std::array<std::shared_ptr<void>, 3> recordsBefore;
    size_t replacements = 0;
    bool loaded = false;
};

/// Base of the section holders: keeps a section's current record, of type T. Derived classes add the lookups and rules.
/// What they hand out of a record stays valid until the next load but one.
template <class T>
class RemoteConfigurableData : public RemoteConfigurableData<void> {
public:
    RemoteConfigurableData() : RemoteConfigurableData<void>(Engine::TypeOf<T>(), std::make_shared<T>()) {}

    const T& RemoteConfig() const { return *static_cast<const T*>(Record()); }

    using RemoteConfigurableData<void>::Load;
    void Load(T configValue) { Load(std::shared_ptr<void>(std::make_shared<T>(std::move(configValue)))); }

    /// After every load, with the new record.
    Engine::Event<const T&> onLoad;
    /// Calls back now if a record was loaded, and after every later load.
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
    /// For constructors; later changes go through ChangeConfig.
    T& MutableConfig() { return *static_cast<T*>(Record()); }
    /// Puts a changed copy in the record's place, which doesn't count as a load: others may hold what is in it.
    template <class Change>
    void ChangeConfig(Change change) {
        auto fresh = std::make_shared<T>(RemoteConfig());
        change(*fresh);
        Replace(std::move(fresh));
    }
    /// Puts harmless values in place of those that can't work, and says so in the log. Called with every new record
    /// before anybody sees it.
    virtual void Repair(T&) const {}

private:
    std::shared_ptr<void> NewRecord() const override { return std::make_shared<T>(); }
    void RepairRecord(void* fresh) const override { Repair(*static_cast<T*>(fresh)); }
    void RaiseLoad() const override { onLoad(RemoteConfig()); }
};

using SectionPointer = std::unique_ptr<RemoteConfigurableData<>>;
/// Makes the holder of one section. Defined in MakeSection.h; the Sections.cpp of each folder instantiates it.
template <class Data>
SectionPointer MakeSection();

}  // namespace Stratolance
