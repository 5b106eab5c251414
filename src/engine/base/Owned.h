#pragma once

namespace Engine {

/// Owns one object from beginning to end, like a const std::unique_ptr, which takes ten times as long to compile: for
/// classes that have dozens of parts and that many files include.
template <class T>
class Owned {
public:
    explicit Owned(T* object) : object(object) {}
    ~Owned() {
        static_assert(sizeof(T) > 0, "include the header of what is owned");
        delete object;
    }
    Owned(const Owned&) = delete;
    Owned& operator=(const Owned&) = delete;

    T& operator*() const { return *object; }
    T* operator->() const { return object; }

private:
    T* const object;
};

}  // namespace Engine
