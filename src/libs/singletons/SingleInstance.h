#pragma once

#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/Task.h"
#include "engine/world/World.h"

/// Components of which a world has one, reached through T::Instance(). Declare them as
///     class AudioManager : public Dravo::AutoCreateManager<AudioManager>
/// A manager outlives scene changes and refuses a second one of its kind; when it overrides OnCreate, it calls the
/// base's first.
namespace Dravo {

/// Found in the loaded scenes; never made.
template <class T>
class Singleton : public Engine::Component {
public:
    /// Null when there is none.
    static T* Instance() {
        if (!IsValid()) SetInstance(Engine::World::Current().template FindFirst<T>());
        return instance->Get();
    }
    static void SetInstance(T* value) { *instance = value; }
    static bool IsValid() { return bool(*instance); }
    /// Forgets it; it lives on.
    static void Clear() { SetInstance(nullptr); }
    /// Destroys it with its entity, now.
    static void Reset() {
        if (T* current = instance->Get()) current->Owner().DestroyNow();
    }

protected:
    /// "Stratolance.AudioManager"
    static std::string FullName() { return Engine::Replace(Engine::FullTypeName(typeid(T)), "::", "."); }

    void BecomeManager() {
        if (IsValid() && instance->Get() != this) {
            SetEnabled(false);
            throw std::logic_error("Duplicated manager");
        }
        GetWorld().GetScenes().Keep(Owner());
    }

private:
    static inline const Engine::WorldLocal<Engine::Ref<T>> instance;
};

/// Made on an entity of its own when it is first asked for.
template <class T>
class AutoCreateSingleton : public Singleton<T> {
public:
    /// Null once the world is quitting, unless it was there before.
    static T* Instance() {
        if (!Singleton<T>::Instance()) Create();
        return Singleton<T>::Instance();
    }
    static void Create() {
        Engine::World& world = Engine::World::Current();
        if (world.Quitting() || Singleton<T>::IsValid()) return;
        Engine::Entity& entity = Engine::Entity::Create(Singleton<T>::FullName(), world.GetScenes().Kept());
        Singleton<T>::SetInstance(&entity.Add<T>());
    }
};

/// Made from the template of its full name when it is first asked for.
template <class T>
class AutoLoadSingleton : public Singleton<T> {
public:
    /// Null when there is no such template, or once the world is quitting.
    static T* Instance() {
        if (!Singleton<T>::Instance()) Create();
        return Singleton<T>::Instance();
    }
    static void Create() {
        std::string name = Singleton<T>::FullName();
        if (Engine::World::Current().Quitting() || Singleton<T>::IsValid() || !Engine::TemplateExists(name)) return;
        Engine::Entity& entity = Engine::MakeFromTemplate(name);
        entity.SetName(name);
        Singleton<T>::SetInstance(entity.Get<T>());
        if (!Singleton<T>::IsValid()) entity.DestroyNow();
    }
    /// In the next frame, for those who make several one after the other.
    static Engine::Task<> CreateAsync() {
        co_await Engine::Yield();
        Create();
    }
};

template <class T>
class AutoCreateManager : public AutoCreateSingleton<T> {
public:
    void OnCreate() override { this->BecomeManager(); }
};

template <class T>
class AutoLoadManager : public AutoLoadSingleton<T> {
public:
    void OnCreate() override { this->BecomeManager(); }
};

/// Placed in a scene.
template <class T>
class Manager : public Singleton<T> {
public:
    void OnCreate() override { this->BecomeManager(); }
};

}  // namespace Dravo
