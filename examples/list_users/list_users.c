/* Lists a group's users with their descriptions: list_users Sales@Acme */
#include "orvex/orvex.h"

#include <stdio.h>

/* The list call yields only names, so the description takes a query of its own for each user. */
static VEV_STATUS PrintUser(VEV_DV_SESS* session, const char* name)
{
    VEV_ASSOC_RECORD record;
    VEV_STATUS status =
        VevGetSDvAssocRecord(session, VEV_RECORD_MAIN, name, VEV_CLASS_USER, &record, NULL, NULL, NULL, NULL);
    if (status == VEV_OK)
        printf("%-32s %s\n", name, record.user.description);
    return status;
}

static VEV_STATUS PrintUsers(VEV_DV_SESS* session, const char* group)
{
    /* The group is written behind the two characters of the prefix, over the terminator, so the
       pattern matches any name in that group. The size passed is smaller by the same two bytes. */
    char pattern[VEV_NAME_SIZE] = "*@";
    uint16_t size = sizeof pattern - 2;
    VEV_STATUS status = VevFormatSDvGroup(session, group, pattern + 2, &size);

    const VEV_LIST_FILTER everyone = {0};
    uint16_t cursor = 0;
    /* The cursor starts at zero and is zero again after the last page. It is tested only after the
       page's users have been printed. */
    while (status == VEV_OK) {
        VEV_ASSOC_RECORD found;
        status = VevListSDvNames(session, pattern, VEV_LEVEL_ITEM, VEV_CLASS_USER, &everyone, &cursor, &found);
        for (int i = 0; status == VEV_OK && i < found.page.count; ++i)
            status = PrintUser(session, found.page.names[i]);
        if (cursor == 0)
            break;
    }
    /* Running out of names is the normal end, and a group without users counts as success. */
    return status == VEV_DV_NO_MORE || status == VEV_DV_NO_MATCH ? VEV_OK : status;
}

int main(int argc, char** argv)
{
    if (argc != 2) {
        fputs("usage: list_users GROUP@ORGANIZATION\n", stderr);
        return 2;
    }
    VEV_DV_SESS session;
    VEV_STATUS status = VevStartDvSession(NULL, VEV_CHARSET_ANSI, NULL, &session);
    if (status == VEV_OK)
        status = PrintUsers(&session, argv[1]);
    VevEndDvSession(&session);
    if (status != VEV_OK)
        fprintf(stderr, "list_users: cannot list %s: status %u\n", argv[1], status);
    return status != VEV_OK;
}
