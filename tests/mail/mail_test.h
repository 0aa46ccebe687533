// A mail session on the sample network, and short ways to put mail in and get it out.
#pragma once

#include "orvex/orvex.h"
#include "platform/base/strings.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"

#include <cstring>
#include <utility>

namespace test {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

constexpr const char* kAdmin = lab::kAdministrator;
constexpr const char* kAnn = "Ann@Sales@Acme";
/// These two start with empty mailboxes.
constexpr const char* kCarlos = "Carlos Mendes@Sales@Acme";
constexpr const char* kDana = "Dana Kowalski@Sales@Acme";
constexpr const char* kMailService = "Mail@Sales@Acme";
constexpr const char* kGeneral = VEV_MAIL_GENERAL_FOLDER;

constexpr lab::Target kStoreFields{4, 51};

inline std::string BodyOf(const lab::Request& request)
{
    return {request.body.begin(), request.body.end()};
}

inline std::string Hex(std::string_view hex)
{
    const lab::Bytes bytes = FromHex(hex);
    return {bytes.begin(), bytes.end()};
}

/// The caller keeps the text alive.
inline VEV_MAIL_VALUE TextValue(const char* text)
{
    return {std::strlen(text) + 1, {const_cast<char*>(text)}};
}

template <typename T>
VEV_MAIL_VALUE ValueAt(T& object)
{
    return {sizeof object, {&object}};
}

class MailTest : public LabTest {
protected:
    ~MailTest() override { VevEndMailSession(session); }

    /// Ends the session, and starts one for this user.
    void Become(const char* name)
    {
        VevEndMailSession(session);
        lab.LogIn(name);
        user = name;
        std::string service = kMailService;
        int16_t revision = 0;
        ASSERT_EQ(VevStartMailSession(name, service.data(), &revision, &session), VEV_OK);
    }

    void BecomeAtRevision(const char* name, uint32_t revision)
    {
        lab.Command("mail.revision", revision);
        Become(name);
    }

    /// Opens an envelope under `id`, and returns a record for it.
    VEV_MAIL_ENVELOPE Compose(const char* to, const char* subject = "")
    {
        EXPECT_EQ(VevInitNewMailEnvelope(session, id), VEV_OK);
        EXPECT_EQ(VevStoreMailRecipient(session, id, VEV_MAIL_TO, to), VEV_OK);
        VEV_MAIL_ENVELOPE record{.marker = '2', .certify = 'N', .priority = '3', .mode = 'M'};
        base::CopyText(record.originator, user);
        base::CopyText(record.from, user);
        base::CopyText(record.subject, subject);
        base::CopyText(record.id, id);
        return record;
    }

    void Post(const char* to, const std::string& subject) { lab.Command("mail.post", kAnn, to, subject, "Hello"); }

    /// The ids in one of the user's folders.
    std::vector<std::string> Ids(const char* folder = kGeneral)
    {
        VEV_MAIL_MSG_SUMMARY messages[50];
        EXPECT_EQ(VevListMailMsgs(session, user, folder, messages, 0, std::size(messages), &count, &total, 0), VEV_OK);
        std::vector<std::string> ids;
        for (const VEV_MAIL_MSG_SUMMARY& message : std::span(messages, count))
            ids.emplace_back(message.id);
        return ids;
    }

    std::vector<std::string> Recipients(const std::string& message, uint16_t kind)
    {
        std::vector<std::string> names;
        char name[VEV_MAIL_RECIPIENT_SIZE];
        while (VevGetMailRecipient(session, message.c_str(), kind, names.size(), name) == VEV_OK && *name)
            names.emplace_back(name);
        return names;
    }

    void StorePart(uint16_t part, std::string_view bytes)
    {
        for (size_t at = 0; at < bytes.size(); at += VEV_MAIL_PIECE_SIZE) {
            const std::string_view piece = bytes.substr(at, VEV_MAIL_PIECE_SIZE);
            ASSERT_EQ(VevStoreMailBodyPart(session, user, kGeneral, id, part, piece.data(), piece.size(),
                                           at / VEV_MAIL_PIECE_SIZE),
                      VEV_OK);
        }
    }

    std::string ReadPart(const std::string& message, uint16_t part)
    {
        std::string bytes;
        const Fenced<char> piece(VEV_MAIL_PIECE_SIZE);
        int16_t length = VEV_MAIL_PIECE_SIZE;
        for (int16_t position = 0; length == VEV_MAIL_PIECE_SIZE; ++position) {
            EXPECT_EQ(VevGetMailBodyPart(session, user, kGeneral, message.c_str(), part, piece, position, &length),
                      VEV_OK);
            bytes.append(piece, length);
        }
        return bytes;
    }

    /// The last request for a procedure, after the session id and the mailbox's name.
    std::string LastRequest(lab::Target target)
    {
        const std::vector<lab::Request> requests = lab.Requests(target);
        if (requests.empty())
            return "none";
        const size_t nameLength = requests.back().body.at(5);
        return BodyOf(requests.back()).substr(6 + nameLength + nameLength % 2);
    }

    VEV_MAIL_SESSION* session = nullptr;
    const char* user = nullptr;
    char id[VEV_MAIL_ID_SIZE] = {};
    int16_t count = 0;
    int16_t total = 0;
    int16_t detail = 0;
};

} // namespace test
