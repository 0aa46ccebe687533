/* Lists the jobs of a print queue with their sizes: list_jobs Laser@Sales@Acme. Exits with 2 when there are none. */
#include "orvex/print.h"

#include <stdio.h>

/* Fetches the job numbers page by page and asks for each job's details separately. The first
   failure ends the listing and is returned. */
static VEV_STATUS PrintJobs(const VEV_PRINT_SESS* session, unsigned* listed)
{
    /* Zero asks for the first page, and a zero afterwards means that no page follows, hence the
       test at the end of the loop. */
    uint32_t cursor = 0;
    VEV_STATUS status;
    do {
        uint32_t jobs[VEV_PRINT_JOB_PAGE];
        uint32_t count;
        status = VevGetPrintJobList(session, &cursor, jobs, &count);
        for (uint32_t i = 0; i < count && status == VEV_OK; ++i) {
            VEV_PRINT_JOB_INFO job;
            status = VevGetPrintJobInfo(session, jobs[i], &job);
            if (status == VEV_OK)
                printf("Job %u: %u bytes from %s\n", job.number, job.size, job.owner);
        }
        *listed += count;
    } while (status == VEV_OK && cursor != 0);
    return status;
}

int main(int count, char** arguments)
{
    if (count != 2) {
        fprintf(stderr, "usage: list_jobs QUEUE\n");
        return 1;
    }
    VEV_PRINT_SESS session;
    unsigned listed = 0;
    VEV_STATUS status = VevStartPrintSession(arguments[1], &session);
    if (status == VEV_OK) {
        status = PrintJobs(&session, &listed);
        VevEndPrintSession(&session);
    }
    /* Tested before the number of jobs, so that a failure before the first job gives 1 and not the
       2 of an empty queue. */
    if (status != VEV_OK) {
        fprintf(stderr, "list_jobs: status %u\n", status);
        return 1;
    }
    return listed > 0 ? 0 : 2;
}
