// Chains asynchronous steps with completion callbacks: one after another, or several at a time. A step and
// its callbacks must stay on one thread. Steps that complete inside their own call are nested only to a fixed
// depth, so a chain may have any length.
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
  // Null means success.
  using Error = std::exception_ptr;
  using Callback = std::function<void(Error)>;
  // One step of a chain; it must call its argument exactly once, now or later.
  using Function = std::function<void(Callback)>;

  // Returns a callback that passes on only its first call. Later ones are logged, unless `noLog`.
  static Callback BuildSafeCallback(Callback callback, bool noLog);

  // Calls step(element, next) for each element, one after another. An empty list or step succeeds
  // immediately. `final` gets the first error, which ends the chain, or null. An exception of a step is
  // thrown to the code that started it.
  template <class Elements, class Step>
  static void Waterfall(Elements&& elements, Step step, Callback final) {
    Parallel(std::forward<Elements>(elements), std::move(step), std::move(final), 1);
  }
  template <class Functions>
  static void Waterfall(Functions&& functions, Callback final) {
    Parallel(std::forward<Functions>(functions), std::move(final), 1);
  }

  // Like Waterfall, but with up to `maxParallel` unfinished steps; below 1 nothing starts. After an error,
  // running steps continue, but their results are ignored.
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
