#pragma once

#include <functional>
#include <stdexcept>
#include <utility>

// Work that one subject asks of another, without knowing who does it. The struct of a request says what it takes and
// what comes back; it lies in a folder that both use.
//
//     struct OfferAssignment { QString order, employee; using Result = bool; };
//     RegisterRequest<OfferAssignment>([](const OfferAssignment& offer) { ... return true; });
//     if (CanRequest<OfferAssignment>()) ...
//     Request(OfferAssignment{order, employee});
//
// What nobody has registered is greyed out where it is offered, as with screens (openers.h).
namespace requests {
template <class R>
std::function<typename R::Result(const R&)>& answerer() {
    static std::function<typename R::Result(const R&)> one;
    return one;
}
} // namespace requests

template <class R>
void RegisterRequest(std::function<typename R::Result(const R&)> answer) { // an empty one takes it away
    requests::answerer<R>() = std::move(answer);
}

template <class R>
bool CanRequest() {
    return bool(requests::answerer<R>());
}

template <class R>
typename R::Result Request(const R& request) {
    if (!CanRequest<R>()) throw std::logic_error("Nobody has registered for this request.");
    return requests::answerer<R>()(request);
}
