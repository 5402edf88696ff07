#pragma once

#include "MessageQueue.h"

#include <functional>

// What a local loop does with a message.
enum class TcxLoopStep { Dispatch, Drop, DispatchAndEnd, DropAndEnd };

// Takes and handles messages while the condition holds and the program does not end. Without `look` all of
// them are dispatched.
void RunMessageLoop(const std::function<bool()>& condition,
                    const std::function<TcxLoopStep(const TQueuedMessage&)>& look = {});
