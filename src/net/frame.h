#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "contracts/codec.h"
#include "contracts/msg_id.h"

namespace cr {

/// Big-endian numbers, appended.
class WriteByteUtil {
public:
    void WriteUInt16(uint16_t v) { Write(v, 2); }
    void WriteUInt32(uint32_t v) { Write(v, 4); }
    const std::string& GetBytes() const { return mStream; }
    void Release() { mStream = {}; }

private:
    void Write(uint32_t v, int size) {
        while (size--) mStream += static_cast<char>(v >> 8 * size);
    }
    std::string mStream;
};

/// And read again; 0 beyond the end.
class ReadByteUtil {
public:
    explicit ReadByteUtil(std::string_view bytes) : mBuffer_(bytes) {}
    uint16_t GetUInt16() { return static_cast<uint16_t>(Read(2)); }
    uint32_t GetUInt32() { return Read(4); }

private:
    uint32_t Read(size_t size) {
        uint32_t v = 0;
        if (mIndex_ + size <= mBuffer_.size())
            for (size_t i = 0; i < size; ++i) v = v << 8 | static_cast<uint8_t>(mBuffer_[mIndex_ + i]);
        mIndex_ += size;
        return v;
    }
    std::string_view mBuffer_;
    size_t mIndex_ = 0;
};

/// In front of every body, both ways.
struct FrameHeader {
    static constexpr uint32_t kSize = 12;
    static constexpr uint32_t kMostFrame = 1 << 20;  ///< no honest frame comes near it

    uint16_t ms = 0;
    uint32_t size = kSize;  ///< of the whole frame
    uint16_t errorCode = 0;
    uint32_t session = 0;

    /// A whole frame to send.
    static std::string Pack(eMsgId ms, std::string_view body, uint32_t session);
    static FrameHeader Read(std::string_view bytes);
};

/// One received message. Copies share the body.
struct S2CMsgData {
    struct Body {
        std::string bytes;
        size_t from = 0;
    };

    eMsgId ms = eMsgId::None;
    std::shared_ptr<Body> ob;
    uint32_t session = 0;
    uint16_t errorCode = 0;
    uint32_t size = 0;  ///< of the frame, or of the body where no frame was

    /// An answer that came without a frame.
    static S2CMsgData Make(eMsgId ms, std::string body, uint32_t session = 0, uint16_t errorCode = 0);

    std::string_view Bytes() const { return ob ? std::string_view(ob->bytes).substr(ob->from) : std::string_view(); }
    /// The contract in the body; false, with the message cleared, when it is not sound.
    template <class M>
    [[nodiscard]] bool Read(M& message) const {
        return Decode(Bytes(), message);
    }
    /// For all copies. A handler may leave it out: the body ends with its last copy.
    void Release() const {
        if (ob) *ob = {};
    }
};

/// Cuts frames out of what a socket delivers.
class TcpConnectPack {
public:
    /// Takes the bytes in and at most one frame out; call it with no bytes for the next one.
    S2CMsgData GetData(std::string bytes, bool& hasData);
    /// A length that cannot be: nothing that follows makes sense.
    bool IsBroken() const { return mBroken; }

private:
    std::string mBytes_;
    size_t mFrom = 0;  ///< what lies before is consumed
    bool mBroken = false;
};

}  // namespace cr
