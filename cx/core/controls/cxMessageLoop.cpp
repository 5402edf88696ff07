#include "cxMessageLoop.h"

void RunMessageLoop(const std::function<bool()>& condition,
                    const std::function<TcxLoopStep(const TQueuedMessage&)>& look) {
    TQueuedMessage message;
    while (condition() && GetMessage(message)) {
        const TcxLoopStep step = look(message);
        if (step != TcxLoopStep::DropAndEnd)
            DispatchMessage(message);
        if (step != TcxLoopStep::Dispatch)
            return;
    }
}
