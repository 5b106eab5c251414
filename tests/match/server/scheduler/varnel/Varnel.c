// A small libvarnel.so, which writes its calls to the standard error output. The first ping makes it ask the room to
// terminate, on another thread.
#include <pthread.h>
#include <stdio.h>

#define REPORT(name) \
    _Bool internal_room_##name(void* client) { return fprintf(stderr, #name "%d ", *(int*)client); }

static int client = 7;
static void (*terminate)(void);

static void* Run(void* unused) {
    terminate();
    return unused;
}

void set_debug(void (*callback)(const char*)) { callback("ready"); }

void set_on_terminating(void (*callback)(void)) { terminate = callback; }

void* internal_create_client_with_ping_interval(const char* endpoint, int interval) {
    fprintf(stderr, "create %s %d ", endpoint, interval);
    return &client;
}

_Bool internal_initialize(void* client) { return fprintf(stderr, "initialize%d ", *(int*)client); }

_Bool internal_initialize_with_scheduler_and_id(void* client, const char* scheduler, const char* id) { return 0; }

_Bool internal_ping_with_metadata(void* client, const char* metadata) {
    pthread_t thread;
    fprintf(stderr, "ping%d %s ", *(int*)client, metadata);
    pthread_create(&thread, 0, Run, 0);
    return !pthread_join(thread, 0);
}

REPORT(ready)
REPORT(occupied)
REPORT(terminating)
REPORT(terminated)
