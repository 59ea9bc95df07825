// Base class of services with one instance, created on first use. Main thread only.
#pragma once

#include <memory>

namespace Vantorel {

// A singleton with a function for initialization and an explicit release.
template <class T>
class Singleton {
 public:
  static T& instance() {
    if (!m_instance) {
      m_instance = std::make_unique<T>();
      m_instance->Init();
    }
    return *m_instance;
  }
  static void Release() { m_instance.reset(); }
  virtual ~Singleton() = default;
  virtual void Init() {}

 private:
  static inline std::unique_ptr<T> m_instance;
};

}  // namespace Vantorel
