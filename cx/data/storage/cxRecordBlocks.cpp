#include "cxRecordBlocks.h"

#include <cstring>

quint32 TcxRecordBlocks::Allocate() {
    if (!Free_.empty()) {
        const quint32 block = Free_.back();
        Free_.pop_back();
        memset((*this)[block], 0, BlockSize_);
        return block;
    }
    if (Count_ == Slabs_.size() * SlabLength)
        Slabs_.push_back(std::make_unique<quint8[]>(size_t(SlabLength) * BlockSize_));
    return ++Count_;
}

// Frees the memory once all blocks are released.
void TcxRecordBlocks::Release(quint32 block) {
    Free_.push_back(block);
    if (Free_.size() == Count_)
        *this = TcxRecordBlocks(BlockSize_);
}
