#pragma once

#include "WinControls.h"

#include <functional>

// Shows that a control may be freed in any of its events, and its parent too. A control joins with one line
// in a test of its library:
//
//     TEST(ControlDeaths, OfLists) {
//         FreeInEachEvent<TEdit>();
//         FreeInEachEvent<TListBox>([](TListBox& list) { list.Items()->Add("item"); });
//     }
//
// Its published events are found by themselves, and a user and a program do to it what they can. What is
// touched after its death is seen by the sanitizers. Events that it doesn't publish, or whose type only its
// library knows, are given besides: {{"OnScrolled", &TList::OnScrolled}}.

using TMakeControl = std::function<TControl*(TComponent* owner)>;

struct TUnpublishedEvent {
    template <class... Args, class TOwner>
    TUnpublishedEvent(const char* name, TEvent<Args...> TOwner::*event)
        : Name(name), Bind([event](TControl& control, const std::function<void()>& act) {
              (static_cast<TOwner&>(control).*event) = [act](Args...) { act(); }; // as it was made
          }) {}

    const char* Name;
    std::function<void(TControl&, const std::function<void()>& act)> Bind;
};

void FreeInEachEvent(const TMakeControl& make, const std::vector<TUnpublishedEvent>& unpublished);

template <class T>
void FreeInEachEvent(std::function<void(T&)> prepare = {},
                     const std::vector<TUnpublishedEvent>& unpublished = {}) {
    FreeInEachEvent(
        [&](TComponent* owner) {
            T* control = New<T>(owner);
            if (prepare)
                prepare(*control);
            return control;
        },
        unpublished);
}
