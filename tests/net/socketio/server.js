// A game server on a socket.io server, for the client's tests. Prints its port and serves until it is killed.
// Clients send each request as the name of an event: id, length of the route, route and JSON body.
const {Server} = require('socket.io');
const http = require('http');

const server = http.createServer();
// Pings come often, so that a client that does not answer them is soon cut off.
const io = new Server(server, {pingInterval: 100, pingTimeout: 300, transports: ['websocket']});

io.on('connection', socket => {
  socket.onAny(text => {
    const [, id, length, rest] = /^(\d+)-(\d+)-(.*)$/s.exec(text);
    const route = rest.slice(0, Number(length));
    const body = JSON.parse(rest.slice(Number(length)));
    const response = {id: Number(id), body: JSON.stringify({route, body})};
    const push = {route: 'onEcho', body: {route, body}};
    if (route === 'batch') socket.emit('message', [push, response]);
    else if (route === 'text') socket.emit('message', JSON.stringify(response));
    else if (route === 'malformed') socket.emit('message', '{"id":');
    else if (route === 'kick') socket.disconnect(true);
    else socket.emit('message', id === '0' ? push : response);
  });
});

server.listen(0, '127.0.0.1', () => console.log(server.address().port));
// The test's end closes this stream.
process.stdin.on('end', () => process.exit()).resume();
