/*
 * Writes and reads the 12-byte frame header and cuts a byte stream back into frames.
 * TcpConnectPack keeps unfinished bytes between calls and yields at most one frame each time, so
 * its caller goes on with empty input until hasData is false.
 */
#include "net/frame.h"

namespace cr {

std::string FrameHeader::Pack(eMsgId ms, std::string_view body, uint32_t session) {
    WriteByteUtil w;
    w.WriteUInt16(static_cast<uint16_t>(ms));
    // The length counts the header too: a body of 5 bytes gives 17.
    w.WriteUInt32(static_cast<uint32_t>(body.size()) + kSize);
    w.WriteUInt16(0);
    w.WriteUInt32(session);
    std::string frame;
    frame.reserve(kSize + body.size());
    return frame.append(w.GetBytes()).append(body);
}

FrameHeader FrameHeader::Read(std::string_view bytes) {
    ReadByteUtil r(bytes);
    FrameHeader h;
    h.ms = r.GetUInt16();
    h.size = r.GetUInt32();
    h.errorCode = r.GetUInt16();
    h.session = r.GetUInt32();
    return h;
}

S2CMsgData S2CMsgData::Make(eMsgId ms, std::string body, uint32_t session, uint16_t errorCode) {
    // Taken before the move below empties body.
    const auto size = static_cast<uint32_t>(body.size());
    return {ms, std::make_shared<Body>(Body{std::move(body)}), session, errorCode, size};
}

S2CMsgData TcpConnectPack::GetData(std::string bytes, bool& hasData) {
    hasData = false;
    if (mBroken) return {};
    if (mFrom == mBytes_.size()) {
        mBytes_ = std::move(bytes);
        mFrom = 0;
    } else if (!bytes.empty()) {
        // Consumed bytes are dropped only when new ones arrive, so taking several frames out of
        // one delivery just advances mFrom.
        mBytes_.erase(0, std::exchange(mFrom, 0));
        mBytes_ += bytes;
    }
    const std::string_view rest = std::string_view(mBytes_).substr(mFrom);
    if (rest.size() < FrameHeader::kSize) return {};
    const FrameHeader h = FrameHeader::Read(rest);
    // A length under 12 would make the body's size below wrap around.
    if (h.size < FrameHeader::kSize || h.size > FrameHeader::kMostFrame) {
        mBroken = true;
        mBytes_ = {};
        mFrom = 0;
        return {};
    }
    if (rest.size() < h.size) return {};

    hasData = true;
    S2CMsgData d{static_cast<eMsgId>(h.ms), nullptr, h.session, h.errorCode, h.size};
    if (rest.size() == h.size && mFrom == 0) {  // as the servers send them: no copy
        // The body keeps the whole frame and starts reading at 12, behind the header.
        d.ob = std::make_shared<S2CMsgData::Body>(S2CMsgData::Body{std::move(mBytes_), FrameHeader::kSize});
        // A moved-from string has no certain content, and the next call compares its size with
        // mFrom.
        mBytes_.clear();
    } else {
        d.ob = std::make_shared<S2CMsgData::Body>(
            S2CMsgData::Body{std::string(rest.substr(FrameHeader::kSize, h.size - FrameHeader::kSize))});
        mFrom += h.size;
    }
    return d;
}

}  // namespace cr
