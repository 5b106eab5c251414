/*
 * Blends the settings of all enabled volumes into one result per settings type. Volumes enter
 * their world's list sorted by priority, and each request starts from the defaults and lets the
 * volumes change them in that order.
 */
#include "engine/render/Volume.h"

#include "engine/world/World.h"

namespace Engine {
namespace {
WorldLocal<VolumeStack> stacks;
const RegisterComponents<Volume> registered;
}  // namespace

VolumeParameter::VolumeParameter(VolumeSettings& owner) {
    owner.parameters.push_back(this);
}

VolumeStack& VolumeStack::Current() {
    return *stacks;
}

const VolumeSettings& VolumeStack::Update(VolumeSettings& settings) {
    for (auto parameter : settings.parameters) parameter->Reset();
    for (Volume* volume : volumes) {
        for (auto& given : volume->settings) {
            if (typeid(*given) != typeid(settings)) continue;
            // Pairs parameters by index. This works because each one registers itself with its
            // owner during construction, so two objects of the same type list them in the same
            // order.
            for (size_t i = 0; i < settings.parameters.size(); ++i) {
                if (given->parameters[i]->overrides)
                    settings.parameters[i]->Blend(*given->parameters[i], Clamp01(volume->weight));
            }
        }
    }
    return settings;
}

void Volume::OnEnable() {
    auto& volumes = stacks.Get(GetWorld()).volumes;
    // Among equal priorities, the volume enabled last comes last and so has the final say.
    auto place = std::upper_bound(volumes.begin(), volumes.end(), this,
                                  [](Volume* a, Volume* b) { return a->priority < b->priority; });
    volumes.insert(place, this);
}
void Volume::OnDisable() {
    std::erase(stacks.Get(GetWorld()).volumes, this);
}

}  // namespace Engine
