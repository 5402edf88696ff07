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
// touched after its death is seen by the sanitizers. An event that it doesn't publish can be given besides:
// {{"OnScrolled", &TList::OnScrolled}}.

using TMakeControl = std::function<TControl*(TComponent* owner)>;

struct TUnpublishedEvent {
    template <class T, class TOwner>
    TUnpublishedEvent(const char* name, T TOwner::*event)
        : Name(name), Of([event](TControl& control) -> TEventBase& {
              return static_cast<TOwner&>(control).*event; // as it was made
          }) {}

    const char* Name;
    std::function<TEventBase&(TControl&)> Of;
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
