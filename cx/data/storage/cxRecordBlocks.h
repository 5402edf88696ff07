#pragma once

#include <QtGlobal>

#include <memory>
#include <vector>

// Memory for records, which all have the same size. A block goes by a number; 0 is none.
class TcxRecordBlocks {
public:
    explicit TcxRecordBlocks(int blockSize = 0) : BlockSize_(blockSize) {}

    int BlockSize() const { return BlockSize_; }
    quint32 Allocate(); // filled with zeros
    void Release(quint32 block);
    quint8* operator[](quint32 block) const {
        return Slabs_[(block - 1) / SlabLength].get() + size_t((block - 1) % SlabLength) * BlockSize_;
    }

private:
    static constexpr quint32 SlabLength = 1024;

    int BlockSize_;
    quint32 Count_ = 0;
    std::vector<std::unique_ptr<quint8[]>> Slabs_;
    std::vector<quint32> Free_;
};
