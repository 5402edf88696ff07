#pragma once

#include "MessageQueue.h"

#include <functional>

// What a local loop does with a message.
enum class TcxLoopStep { Dispatch, DispatchAndEnd, DropAndEnd };

// Takes and handles messages while the condition holds and the program does not end.
void RunMessageLoop(const std::function<bool()>& condition,
                    const std::function<TcxLoopStep(const TQueuedMessage&)>& look);
