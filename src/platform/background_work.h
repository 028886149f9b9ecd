#pragma once

#include <exception>
#include <functional>
#include <optional>

// Runs work that only waits (a mail server, say) beside the user interface and returns when it is done. Meanwhile
// windows repaint, and other input waits. What the work throws is thrown here.
//
// `meanwhile` is called again and again until then. It may let the user do something about it.
void runInBackground(const std::function<void()>& work, const std::function<void()>& meanwhile = {});

template <class F>
auto inBackground(F work) {
    std::optional<decltype(work())> result;
    runInBackground([&] { result = work(); });
    return *std::move(result);
}
