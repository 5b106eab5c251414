/*
 * Plays animation clips by setting entity and component fields that are named by text paths.
 * ClipPlayer::Bind resolves each track once into a Writer, a function that takes a number and
 * stores it in the right place. Apply then only evaluates the curves and calls the writers, with
 * no lookups by name. Writers hold bare pointers and references to their targets, so they may run
 * only while the binding's owner exists.
 */
#include "engine/ui/AnimationClip.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace Engine {
namespace {

using Writer = std::function<void(float)>;

/// Splits at the first dot: "a.b.c" becomes "a" and "b.c".
std::pair<std::string_view, std::string_view> Split(std::string_view path) {
    // The results are views into `path`, so whoever keeps them longer than the path must copy
    // them.
    size_t dot = path.find('.');
    if (dot == path.npos) return {path, {}};
    return {path.substr(0, dot), path.substr(dot + 1)};
}

/// Returns one component of a vector or colour by its letter, or null if it has no such component.
float* PartOf(Vector2& vector, std::string_view name) {
    return name == "x" ? &vector.x : name == "y" ? &vector.y : nullptr;
}
float* PartOf(Vector3& vector, std::string_view name) {
    return name == "x" ? &vector.x : name == "y" ? &vector.y : name == "z" ? &vector.z : nullptr;
}
float* PartOf(Color& color, std::string_view name) {
    return name == "r" ? &color.r : name == "g" ? &color.g : name == "b" ? &color.b : name == "a" ? &color.a : nullptr;
}

// The entity itself

Writer EntityWriter(Entity& entity, std::string_view field, std::string_view part) {
    // Switches have no values in between: above 0.5 is on, 0.5 itself is off.
    if (field == "active" && part.empty()) {
        return [&entity](float value) { entity.SetActive(value > 0.5f); };
    }
    // Without a component, one number scales all three axes alike.
    if (field == "scale" && part.empty()) {
        return [&entity](float value) { entity.SetLocalScale({value, value, value}); };
    }
    // Serves only to check the component's name. "position" alone or "position.w" ends here with
    // an empty writer, so Bind goes on to look for a component.
    Vector3 any;
    if (!PartOf(any, part)) return {};
    // Copies the name, because `part` points into the track's text, which the writer may outlive.
    // PartOf can't return null in here, as the name was checked above.
    auto with = [axis = std::string(part)](Vector3 vector, float value) {
        *PartOf(vector, axis) = value;
        return vector;
    };
    // Each writer reads the current vector and replaces one axis, so tracks for x and y of the
    // same entity don't overwrite each other.
    if (field == "position") {
        return [=, &entity](float value) { entity.SetLocalPosition(with(entity.LocalPosition(), value)); };
    }
    if (field == "scale") {
        return [=, &entity](float value) { entity.SetLocalScale(with(entity.LocalScale(), value)); };
    }
    if (field == "rotation") {
        return [=, &entity](float value) {
            entity.SetLocalRotation(Quaternion::Euler(with(entity.LocalRotation().EulerAngles(), value)));
        };
    }
    return {};
}

// Fields of components

/// Finds a described field by its path, even inside nested objects.
class FieldFinder final : public Fields {
public:
    // The search runs during construction; afterwards `value` is either set or null.
    FieldFinder(Component& component, std::string_view path) : path(path) { component.Describe(*this); }
    void* value = nullptr;
    const ValueType* type = nullptr;
    /// The rest of the path, such as "a" for a colour's opacity.
    std::string_view part;

protected:
    void Visit(const char* name, void* found, const ValueType& foundType) override {
        auto [first, rest] = Split(path);
        // The first match wins; later fields are passed over.
        if (value || first != name) return;
        if (foundType.describe && !rest.empty()) {
            // Goes one level down. For "outline.width", the members of "outline" are compared with
            // "width". The path is put back afterwards, because the remaining fields of the outer
            // object are visited with the same finder.
            std::string_view outer = std::exchange(path, rest);
            foundType.describe(found, *this);
            path = outer;
            return;
        }
        // Whatever is left of the path becomes `part`: for "tint.a" with a plain colour field
        // "tint", that is "a".
        value = found;
        type = &foundType;
        part = rest;
    }

private:
    std::string_view path;
};

// Matches the exact type only, with no conversion. `field.type` is null when nothing was found, so
// check `field.value` first.
template <class T>
T* As(const FieldFinder& field) {
    return field.type->cppType == typeid(T) ? static_cast<T*>(field.value) : nullptr;
}

/// Returns a function that sets a number, or one component of a vector or colour. Empty if the field is neither.
Writer RawWriter(const FieldFinder& field) {
    if (!field.value) return {};
    // A bare field name must denote a single number or switch. A whole vector or colour gives an
    // empty writer, as one curve can't fill it.
    if (field.part.empty()) {
        if (auto real = As<float>(field)) return [real](float value) { *real = value; };
        if (auto real = As<double>(field)) return [real](float value) { *real = double(value); };
        if (auto whole = As<int>(field)) return [whole](float value) { *whole = Saturate<int>(double(value)); };
        if (auto flag = As<bool>(field)) return [flag](float value) { *flag = value > 0.5f; };
        return {};
    }
    float* number = nullptr;
    if (auto vector = As<Vector2>(field)) number = PartOf(*vector, field.part);
    if (auto vector = As<Vector3>(field)) number = PartOf(*vector, field.part);
    if (auto color = As<Color>(field)) number = PartOf(*color, field.part);
    // Reached by a component name that the type lacks, or by a part on a plain number, such as
    // "width.x".
    if (!number) return {};
    return [number](float value) { *number = value; };
}

// Tries the setters first and then writes directly into the field, followed by whatever the
// component needs to notice the change.
Writer ComponentWriter(Component& component, std::string_view path) {
    // Some fields need their setter, because their owner must react to the change.
    if (auto group = dynamic_cast<CanvasGroup*>(&component); group && path == "alpha") {
        return [group](float value) { group->SetAlpha(value); };
    }
    auto graphic = dynamic_cast<Graphic*>(&component);
    if (auto [field, part] = Split(path); graphic && field == "color") {
        Color any;
        // Rejects "color" without a channel as well.
        if (!PartOf(any, part)) return {};
        return [graphic, channel = std::string(part)](float value) {
            // Starts from the current colour, so tracks for "color.r" and "color.a" can run side
            // by side.
            Color color = graphic->GetColor();
            *PartOf(color, channel) = value;
            graphic->SetColor(color);
        };
    }
    // The finder is gone after this line. The writer only keeps the pointer to the field itself.
    Writer write = RawWriter(FieldFinder(component, path));
    if (!write) return {};
    if (graphic) {
        return [=](float value) {
            write(value);
            // The direct write bypasses the graphic's setters, so the redraw has to be requested
            // here.
            graphic->Redraw();
        };
    }
    if (auto rect = dynamic_cast<RectTransform*>(&component)) {
        return [=](float value) {
            write(value);
            rect->Size();  // applies the new position and size
        };
    }
    return write;
}

// Compares the exact type name. If an entity has several components of that type, the first one is
// taken.
Component* FindComponent(Entity& entity, std::string_view type) {
    for (auto& component : entity.Components()) {
        if (component->Type().name == type) return component.get();
    }
    return nullptr;
}
}  // namespace

float AnimationClip::Length() const {
    float length = duration;
    // A positive duration decides alone, even if curves run longer. With duration 0, curves of 1.5
    // and 2 seconds and a signal at 2.25 give 2.25.
    if (length > 0) return length;
    for (auto& track : tracks) length = std::max(length, track.curve.Duration());
    for (auto& signal : signals) length = std::max(length, signal.time);
    return length;
}

// Tracks without a target are logged and left out, while the others still play. Entity fields are
// tried before components, so a component named like one is reached only if the entity's own
// writer rejects the path.
void ClipPlayer::Bind(const AnimationClip& clip, Entity& root) {
    auto found = std::make_shared<std::vector<Binding>>();
    for (auto& track : clip.tracks) {
        Entity* entity = root.Find(track.of);
        auto [first, rest] = Split(track.field);
        Binding binding{track.curve, entity, {}};
        if (entity) binding.write = EntityWriter(*entity, first, rest);
        if (entity && !binding.write) {
            if (Component* component = FindComponent(*entity, first)) {
                // From here on the binding depends on the component, which can vanish before its
                // entity does.
                binding.owner = component;
                binding.write = ComponentWriter(*component, rest);
            }
        }
        if (binding.write) {
            found->push_back(std::move(binding));
        } else {
            Log(LogLevel::Warning,
                root.Path() + " has no \"" + track.field + "\" at \"" + track.of + "\" that could be animated");
        }
    }
    // Replaces the list as a whole instead of changing it, so an Apply in progress keeps working
    // with the old one.
    bindings = std::move(found);
}

void ClipPlayer::Apply(float time) const {
    // Holds the list during the loop, because a writer can set off other code, for example by
    // activating an entity, and that may call Bind again.
    auto keep = bindings;
    if (!keep) return;
    for (auto& binding : *keep) {
        // The check must come first, since the writer would use its pointers without looking.
        if (binding.owner) binding.write(binding.curve.At(time));
    }
}

// The strings, not the C++ names, are what a Fields visitor gets to see, as in FieldFinder::Visit.
// Renaming a member is harmless to visitors; changing its string isn't.
void AnimationClip::Track::Describe(Fields& fields) {
    fields("of", of)("field", field)("curve", curve);
}
void AnimationClip::Signal::Describe(Fields& fields) {
    fields("time", time)("name", name);
}
void AnimationClip::Describe(Fields& fields) {
    fields("duration", duration)("tracks", tracks)("signals", signals);
}

}  // namespace Engine
