#pragma once

namespace Engine {

/// Owns one object for its whole life, like a const std::unique_ptr, but compiles ten times faster. Use it for classes
/// with dozens of parts that many files include.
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
