// Strings steps with completion callbacks together: one after another, or several at a time.
// A step and everything it calls back must stay on one thread. Steps that complete inside their own call are
// nested only to a fixed depth, so a chain may be of any length.
#pragma once

#include <exception>
#include <functional>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

namespace core {

class Async {
 public:
  // Null is success.
  using Error = std::exception_ptr;
  using Callback = std::function<void(Error)>;
  // One step of a chain of functions; it must call its argument once, now or later.
  using Function = std::function<void(Callback)>;

  // Passes on the first call only. Later ones are logged, unless `noLog`.
  static Callback BuildSafeCallback(Callback callback, bool noLog);

  // Calls step(element, next) for each element, each after the one before has completed. An empty list or
  // step succeeds at once. `final` gets the
  // first error, which ends the chain, or null. An exception of a step reaches whoever started it.
  template <class Elements, class Step>
  static void Waterfall(Elements&& elements, Step step, Callback final) {
    Parallel(std::forward<Elements>(elements), std::move(step), std::move(final), 1);
  }
  template <class Functions>
  static void Waterfall(Functions&& functions, Callback final) {
    Parallel(std::forward<Functions>(functions), std::move(final), 1);
  }

  // As Waterfall, with up to `maxParallel` steps in flight; below 1 nothing ever starts. After an error
  // running steps go on unheeded.
  template <class Elements, class Step>
  static void Parallel(Elements&& elements, Step step, Callback final, int maxParallel) {
    using Element = std::remove_cvref_t<decltype(*std::begin(elements))>;
    auto list = std::make_shared<const std::vector<Element>>(std::begin(elements), std::end(elements));
    std::function<void(const Element&, Callback)> call(std::move(step));
    const size_t count = call ? list->size() : 0;
    Run(
        count,
        [list = std::move(list), call = std::move(call)](size_t index, Callback done) {
          call((*list)[index], std::move(done));
        },
        std::move(final), maxParallel);
  }
  template <class Functions>
  static void Parallel(Functions&& functions, Callback final, int maxParallel) {
    Parallel(
        std::forward<Functions>(functions),
        [](const Function& step, Callback done) { step(std::move(done)); }, std::move(final), maxParallel);
  }

 private:
  using IndexedStep = std::function<void(size_t index, Callback done)>;
  static void Run(size_t count, IndexedStep step, Callback final, int maxParallel);
};

}  // namespace core
