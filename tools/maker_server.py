#!/usr/bin/env python3
"""A stand-in for the maker's server, on this machine only. It prints its address, hands out tokens, and appends each
request that it accepts to a file, as one line of JSON. See docs/online.md."""
import argparse
import json
import secrets
import ssl
from http.server import BaseHTTPRequestHandler, HTTPServer

LOGIN = "/api/v1.index/token"
MEMBERS = {
    LOGIN: ["uid", "country_code", "platform", "ua", "app_version", "os_version", "sdk_version"],
    "/api/v1.index/online": ["uid", "length"],
    "/api/v1.user/ads": ["uid", "ecpm", "currency"],
    "/api/v1.user/purchase": ["uid", "amount", "currency"],
}
LONGEST_BODY = 64 * 1024


class Handler(BaseHTTPRequestHandler):
    timeout = 10
    uid_of_token = {}
    user_ids = {}

    def do_POST(self):
        if self.path not in MEMBERS:
            return self.answer(404, "no such path")
        body = self.read_body()
        if body is None or not self.headers.get("X-MOVRA-APP-ID"):
            return self.answer(400, "the body or the app id is missing or wrong")
        if self.path != LOGIN and self.uid_of_token.get(self.headers.get("X-MOVRA-TOKEN")) != body["uid"]:
            return self.answer(401, "not logged in")
        with open(self.server.record, "a", encoding="utf-8") as record:
            print(json.dumps({"path": self.path, "app": self.headers["X-MOVRA-APP-ID"], **body}), file=record)
        self.answer(200, "ok", self.log_in(body["uid"]) if self.path == LOGIN else {})

    def read_body(self):
        try:
            length = int(self.headers.get("Content-Length", ""))
            body = json.loads(self.rfile.read(length)) if 0 <= length <= LONGEST_BODY else None
        except ValueError:
            return None
        fits = isinstance(body, dict) and list(body) == MEMBERS[self.path]
        return body if fits and all(isinstance(value, str) for value in body.values()) else None

    def log_in(self, uid):
        token = secrets.token_hex(16)
        self.uid_of_token[token] = uid
        return {"token": token, "userid": self.user_ids.setdefault(uid, len(self.user_ids) + 1)}

    def answer(self, status, message, data=None):
        reply = json.dumps({"status": status, "message": message, "data": data or {}}).encode()
        self.send_response(status)
        self.send_header("Content-Type", "application/json")
        self.send_header("Content-Length", str(len(reply)))
        self.end_headers()
        self.wfile.write(reply)


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("record", help="the file that gets the requests")
    parser.add_argument("--port", type=int, default=8106, help="0 takes any that is free")
    parser.add_argument("--certificate", help="a PEM file with key and certificate: speaks HTTPS")
    options = parser.parse_args()

    server = HTTPServer(("127.0.0.1", options.port), Handler)
    server.record = options.record
    if options.certificate:
        context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        context.load_cert_chain(options.certificate)
        server.socket = context.wrap_socket(server.socket, server_side=True)
    print(f"{'https' if options.certificate else 'http'}://127.0.0.1:{server.server_port}", flush=True)
    try:
        server.serve_forever()
    except KeyboardInterrupt:
        pass


if __name__ == "__main__":
    main()
