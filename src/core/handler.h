#pragma once

#include <functional>
#include <utility>

// No exception may pass through Qt. Whatever Qt calls (a signal's receiver, a timer, an event) runs inside this: an
// abort ends quietly, since the user has been told; anything else is shown as an error. False when it was cut short.
bool runHandler(const std::function<void()>& body);

// connect(button, &QPushButton::clicked, this, handler([this] { save(); }));
template <class F>
auto handler(F body) {
    return [body = std::move(body)](auto&&...) { runHandler(body); };
}
