#pragma once

#include <functional>
#include <memory>
#include <type_traits>

namespace engine {

template <class Signature>
class Callback;

// A function that an object calls when something happens, such as a touch handler. While it runs, it may be
// replaced and its owner deleted, also by the function itself. Without one, a call does nothing.
template <class Result, class... Arguments>
class Callback<Result(Arguments...)> {
public:
    using Function = std::function<Result(Arguments...)>;

    Callback() = default;
    template <class F, class = std::enable_if_t<!std::is_base_of<Callback, std::decay_t<F>>::value &&
                                                std::is_constructible<Function, F>::value>>
    Callback(F&& function) {
        Function held(std::forward<F>(function));
        if (held) m_function = std::make_shared<Function>(std::move(held));
    }

    explicit operator bool() const { return m_function != nullptr; }
    Result operator()(Arguments... arguments) const {
        std::shared_ptr<Function> running = m_function;
        return running ? (*running)(std::forward<Arguments>(arguments)...) : Result();
    }

private:
    std::shared_ptr<Function> m_function;
};

}  // namespace engine
